import { _console } from "korvessa-utilities/common/console";
import { lazy } from "korvessa-vendor/react";

const FIRST_WAIT = 1000;
const LONGEST_WAIT = 30_000;

/** For code that a page needs whatever becomes of its connection: it is asked for until it is there. */
export async function loadAtLast<Module>(load: () => Promise<Module>, wait = FIRST_WAIT): Promise<Module> {
  try {
    return await load();
  } catch (error) {
    _console.error("A part of the page could not be loaded and is asked for again:", error);
    await new Promise((resolve) => setTimeout(resolve, wait));
    return loadAtLast(load, Math.min(2 * wait, LONGEST_WAIT));
  }
}

/**
 * A component whose code comes when it is first drawn. Phones lose the connection: until the code is there the page
 * goes on without it, where React's own `lazy` would take the whole page away.
 */
export const lazyPart: typeof lazy = (load) => lazy(() => loadAtLast(load));

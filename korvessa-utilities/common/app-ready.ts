import { _console } from "korvessa-utilities/common/console";
import { hideStaticApp, type HideOptions } from "korvessa-utilities/common/dom";

type Load = () => Promise<unknown>;

const later: Load[] = [];
let isOver = false;

/** Puts off what the first page does not need: it is loaded when that page has been shown for two seconds. */
export function loadAfterStart(load: Load): void {
  later.push(load);
  if (isOver) void loadRest();
}

const REST_DELAY_MS = 2000;

async function loadRest(): Promise<void> {
  isOver = true;
  try {
    await Promise.all(later.splice(0).map((load) => load()));
    _console.log("Collections imported!");
  } catch (error) {
    // Each module is asked for again where it is used, and says there what is missing.
    _console.error("Could not load all collections", error);
  }
}

/** Called when the first page is there, or when it is clear that there will be none. */
export function appReady(options: HideOptions = {}): void {
  hideStaticApp(options);
  setTimeout(() => void loadRest(), REST_DELAY_MS);
}

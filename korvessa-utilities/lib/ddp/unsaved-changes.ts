import { defaultConnection } from "korvessa-platform/client/default";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

const count = new ReactiveVariable(0);

/** Lets the browser ask whoever closes the page while a change can only wait in it. */
function askBeforeLeaving(event: Event): void {
  if (!nonreactive(() => defaultConnection().status().connected)) event.preventDefault();
}

function add(difference: 1 | -1): void {
  const next = nonreactive(() => count.get()) + difference;
  count.set(next);
  // Browsers do more for pages that never ask.
  if (next === 0) removeEventListener("beforeunload", askBeforeLeaving);
  else addEventListener("beforeunload", askBeforeLeaving);
}

/** Whether changes stand on this page alone: the server has not answered, and the device has no copy. A reactive source. */
export const hasUnsavedChanges = (): boolean => count.get() > 0;

/** Notes a change that has been made on this page. Answers the function that says that it is safe, or refused. */
export function noteUnsavedChange(): () => void {
  let isNoted = true;
  add(1);
  return () => {
    if (isNoted) add(-1);
    isNoted = false;
  };
}

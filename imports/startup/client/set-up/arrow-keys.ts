import { handleFocusArrowKey } from "korvessa-utilities/common/accessibility";

/**
 * Lets the left and right arrow keys step through the page. The window hears of a key last: what a menu, a pop-over or
 * a map has used by then stays theirs, and with a further key held down it is the browser's.
 */
window.addEventListener("keydown", (event) => {
  const { defaultPrevented, altKey, ctrlKey, metaKey, shiftKey } = event;
  if (!defaultPrevented && !altKey && !ctrlKey && !metaKey && !shiftKey) handleFocusArrowKey(event);
});

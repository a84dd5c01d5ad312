export const SPACE_KEY_CODE = 32;
const TAB_KEY_CODE = 9;

export const focusToElementById = (id: string, delay = 0): ReturnType<typeof setTimeout> =>
  setTimeout(() => document.getElementById(id)?.focus(), delay);

const FOCUSABLE = [
  "a:not([disabled])",
  "button:not([disabled])",
  'input[type="text"]:not([disabled])',
  '[tabindex]:not([disabled]):not([tabindex="-1"]):not([tabindex=""]):not([role="tabpanel"])',
].join(",");

function isVisible(element: HTMLElement): boolean {
  if (getComputedStyle(element).visibility === "hidden" || !element.offsetParent) return false;
  return (
    element.offsetWidth > 0 ||
    element.offsetHeight > 0 ||
    ["", "0", "none"].includes(element.style.outline) ||
    element === document.activeElement
  );
}

/** What the focus can step to, in the order of the document. */
export const getFocusableElements = (root: ParentNode = document): HTMLElement[] =>
  [...root.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(isVisible);

/** Goes on from where the focus is, also from elements that are not among those to which it steps. */
function stepFocus(focused: Element, step: 1 | -1, container: ParentNode): void {
  const elements = getFocusableElements(container).filter((element) => element !== focused);
  const isBehind = (element: Element): boolean =>
    (focused.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
  // Past either end it goes on at the other one.
  const next =
    step > 0
      ? (elements.find(isBehind) ?? elements[0])
      : (elements.findLast((element) => !isBehind(element)) ?? elements.at(-1));
  next?.focus();
}

/** Elements that do something of their own with the arrow keys. */
const WITH_OWN_ARROW_KEYS = [
  "textarea, select, audio, video",
  ...["slider", "tab", "application", "combobox"].map((role) => `[role="${role}"]`),
  ...["date", "time", "datetime-local", "month", "week", "number"].map((type) => `input[type="${type}"]`),
].join(",");

const scrollsSideways = (element: Element): boolean =>
  element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX);

/** Whether the arrow keys have work to do inside the element: they move its cursor, its value or what it shows. */
const needsArrowKeys = (element: Element): boolean =>
  element.matches(WITH_OWN_ARROW_KEYS) ||
  (element instanceof HTMLInputElement && element.value !== "") ||
  (element instanceof HTMLElement && element.isContentEditable) ||
  scrollsSideways(element);

type KeyPress = Pick<KeyboardEvent, "key" | "keyCode" | "shiftKey" | "preventDefault">;

function moveFocus(event: KeyPress, step: 1 | -1, container: ParentNode): void {
  event.preventDefault();
  if (document.activeElement) stepFocus(document.activeElement, step, container);
}

/** Steps through the page with the left and right arrow keys. */
export function handleFocusArrowKey(event: KeyPress, container: ParentNode = document): void {
  const focused = document.activeElement;
  if (!focused || focused === document.body || needsArrowKeys(focused)) return;
  if (event.key === "ArrowLeft") moveFocus(event, -1, container);
  if (event.key === "ArrowRight") moveFocus(event, 1, container);
}

type Container = ParentNode | Readonly<{ current: ParentNode | null }>;

const STEPS: Readonly<Record<string, 1 | -1>> = {
  ArrowUp: -1,
  ArrowLeft: -1,
  ArrowDown: 1,
  ArrowRight: 1,
};

/** Keeps the focus within an open pop-over, which Escape closes. */
export function trapFocus({
  event,
  containerRef,
  containerElement,
  onClose,
}: Readonly<{
  event: KeyPress;
  containerRef?: Container | null;
  containerElement?: ParentNode | null;
  onClose?: () => void;
}>): void {
  const given = containerRef ?? containerElement;
  const container = given && "current" in given ? given.current : given;
  const focused = document.activeElement;
  if (!container || !focused) return;

  if (event.key === "Escape") {
    event.preventDefault();
    onClose?.();
    return;
  }
  const isTab = event.key === "Tab" || event.keyCode === TAB_KEY_CODE;
  const step = isTab ? (event.shiftKey ? -1 : 1) : STEPS[event.key];
  if (step && (isTab || !needsArrowKeys(focused))) moveFocus(event, step, container);
}

import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";

export const getFirstHtmlElement = (): HTMLElement => document.documentElement;

type Classes = string | readonly string[];

const toList = (classes: Classes): string[] =>
  (typeof classes === "string" ? classes.split(/\s+/) : [...classes]).filter((name) => name !== "");

export function addClasses(element: Partial<Element> | null | undefined, classes: Classes): void {
  if (!element?.classList) return;
  const names = toList(classes);
  try {
    element.classList.add(...names);
  } catch {
    // The list refuses names with blanks in them; the attribute takes them apart.
    element.className = [...new Set([...element.classList, ...names])].join(" ");
  }
}

export function removeClasses(element: Partial<Element> | null | undefined, classes: Classes): void {
  element?.classList?.remove(...toList(classes));
}

function findParent(node: Node | null | undefined, fits: (parent: Element) => boolean): Element | undefined {
  for (let parent = node?.parentElement; parent; parent = parent.parentElement) {
    if (fits(parent)) return parent;
  }
  return undefined;
}

/** The nearest element around this one that has the class. */
export const findAncestor = (element: Element, className: string): Element | undefined =>
  findParent(element, (parent) => parent.classList.contains(className));

/** The nearest element around a node with the tag name as the browser reports it: "TABLE". */
export const getParentNodeOfType = (node: Node | null | undefined, tagName: string): Element | undefined =>
  findParent(node, (parent) => parent.tagName === tagName);

export const hasOverflowingChildren = (
  element: Pick<Element, "scrollHeight" | "clientHeight" | "scrollWidth" | "clientWidth">,
): boolean => element.scrollHeight > element.clientHeight || element.scrollWidth > element.clientWidth;

/** Runs a change of the page and puts it back to where the reader was. */
function keepingScrollPosition(change: () => void): void {
  const { scrollX, scrollY } = window;
  change();
  window.scrollTo(scrollX, scrollY);
}

const FADE_MS = 250;
const ERROR_DELAY_MS = 1000;

export type HideOptions = Readonly<{ isError?: boolean; callerName?: string }>;

/** Shows the running application in place of the page that stood in for it while it loaded. */
export function hideStaticAppNow({ callerName }: HideOptions = {}): void {
  const start = document.getElementById("static-app");
  if (!start || start.style.display === "none") return;
  logAppInitialization("hideStaticAppNow", callerName);
  const app = document.getElementById("app");
  keepingScrollPosition(() => {
    if (app) app.style.display = "block";
  });
  setTimeout(() => {
    keepingScrollPosition(() => {
      start.style.display = "none";
      // Its texts and fields stand in the application now.
      start.replaceChildren();
    });
  }, FADE_MS);
}

/** The same after the delay that the page asks for; an error is shown after a second. */
export function hideStaticApp(options: HideOptions = {}): void {
  const wanted = Number(document.getElementById("delay-ms")?.textContent?.trim() || 0);
  const delay = options.isError ? ERROR_DELAY_MS : wanted;
  if (delay > 0) setTimeout(() => hideStaticAppNow(options), delay);
  else hideStaticAppNow(options);
}

/*
 * Sheets in the page's `<style>` elements can depend on an element's own width: `.card[min-width~="500px"]`. This keeps
 * the attributes `min-width` and `max-width` of such elements, each with the sizes that the sheets name and the width
 * reaches or stays within. The linked sheets, which come with the program, say `@container` instead.
 */

type Bound = "min-width" | "max-width";
/** By the selector of the elements, the sizes in pixels that sheets ask for. */
type Sizes = Map<string, Record<Bound, Set<number>>>;

const CONDITION = /\[(min-width|max-width)~="?([\d.]+)px"?\]/g;

const sizes: Sizes = new Map();
let sizesCount = 0;

function readSelector(selector: string): void {
  for (const found of selector.matchAll(CONDITION)) {
    const [, bound, size] = found;
    const elements = selector.slice(0, found.index).replace(CONDITION, "").trim() || "*";
    const known = sizes.get(elements) ?? { "min-width": new Set(), "max-width": new Set() };
    const asked = known[bound === "min-width" ? "min-width" : "max-width"];
    if (!asked.has(Number(size))) sizesCount++;
    asked.add(Number(size));
    sizes.set(elements, known);
  }
}

/** Finds the selectors in the text: the browser takes ten times as long to show the rules of a sheet. */
function readText(text: string): void {
  for (const beforeBody of text.split("{")) {
    if (!beforeBody.includes("-width~=")) continue;
    const selectors = beforeBody.split(/[;}]/).at(-1) ?? "";
    selectors.split(",").forEach(readSelector);
  }
}

const known = new WeakSet<CSSStyleSheet>();

function readSheets(): void {
  for (const sheet of document.styleSheets) {
    if (known.has(sheet)) continue;
    known.add(sheet);
    if (sheet.ownerNode instanceof HTMLStyleElement) readText(sheet.ownerNode.textContent);
  }
}

function setAttribute(element: HTMLElement, bound: Bound, fits: (size: number) => boolean): void {
  const asked = [...sizes].flatMap(([selector, known]) =>
    element.matches(selector) ? [...known[bound]].filter(fits) : [],
  );
  const value = [...new Set(asked)].map((size) => `${size}px`).join(" ");
  if (value !== (element.getAttribute(bound) ?? "")) element.setAttribute(bound, value);
}

function measure(element: Element): void {
  if (!(element instanceof HTMLElement)) return;
  const width = element.offsetWidth;
  setAttribute(element, "min-width", (size) => width >= size);
  setAttribute(element, "max-width", (size) => width <= size);
}

let resizes: ResizeObserver | undefined;
let watched = new WeakSet<Element>();
let measuredSizes = 0;

function watchElements(): void {
  if (sizes.size === 0) return;
  // An element that is watched already would not be measured by the sizes that a later sheet has brought.
  if (sizesCount > measuredSizes) watched = new WeakSet();
  measuredSizes = sizesCount;
  resizes ??= new ResizeObserver((entries) => entries.forEach(({ target }) => measure(target)));
  const elements = document.querySelectorAll([...sizes.keys()].join(","));
  const added = [...elements].filter((element) => !watched.has(element));
  // At once, for the observer would tell their width only when the page has been laid out without it.
  added.forEach(measure);
  for (const element of added) {
    watched.add(element);
    resizes.observe(element);
  }
}

let additions: MutationObserver | undefined;

/** Reads the page's sheets and follows the elements that they speak of, also those that come later. */
export function startElementQueries(): void {
  // An emulated page has no widths.
  if (!("ResizeObserver" in globalThis)) return;
  readSheets();
  watchElements();
  if (additions) return;
  additions = new MutationObserver((changes) => {
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes]);
    if (added.some((node) => node instanceof HTMLStyleElement || node instanceof HTMLLinkElement))
      readSheets();
    if (added.some((node) => node instanceof HTMLElement)) watchElements();
  });
  additions.observe(document.documentElement, { childList: true, subtree: true });
}

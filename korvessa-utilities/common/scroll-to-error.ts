type Errors = Readonly<Record<string, unknown>>;

const isErrors = (value: unknown): value is Errors => typeof value === "object" && value !== null;

/** The names of the fields that have an error, as forms write them: `speakers[0].name`. */
function fieldNames(errors: Errors, prefix = ""): string[] {
  return Object.entries(errors).flatMap(([key, error]) => {
    if (typeof error === "string") return `${prefix}${key}`;
    if (!isErrors(error)) return [];
    const isPlace = /^\d+$/.test(key);
    const inner = isPlace ? `${prefix.replace(/\.$/, "")}[${key}].` : `${prefix}${key}.`;
    return fieldNames(error, inner).slice(0, 1);
  });
}

function findHighest(names: readonly string[]): HTMLElement | undefined {
  let highest: HTMLElement | undefined;
  for (const name of names) {
    const [field] = document.getElementsByName(name);
    if (field && (!highest || field.offsetTop <= highest.offsetTop)) highest = field;
  }
  return highest;
}

const isScrollable = (element: Element): boolean => {
  const { overflow, overflowX, overflowY } = getComputedStyle(element);
  const scrolls = /auto|scroll/.test(`${overflow} ${overflowX} ${overflowY}`);
  return (
    scrolls && (element.scrollHeight > element.clientHeight || element.scrollWidth > element.clientWidth)
  );
};

/** What has to scroll so that the element moves. */
function findScrollContainer(element: HTMLElement): HTMLElement {
  const { position } = getComputedStyle(element);
  if (position === "fixed") return document.body;
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const isOutside = position === "absolute" && getComputedStyle(parent).position === "static";
    if (!isOutside && isScrollable(parent)) return parent;
  }
  return document.body;
}

const SPACE_ABOVE = 100;

/** Scrolls to a part of a form, unless it can be seen. */
export function scrollToPart(part: HTMLElement): void {
  const container = findScrollContainer(part);
  const isPage = container === document.body;
  const start = isPage ? 0 : container.getBoundingClientRect().top;
  const height = isPage ? window.innerHeight : container.clientHeight;
  const { top, bottom } = part.getBoundingClientRect();
  if (top >= start && bottom <= start + height) return;
  (isPage ? window : container).scrollBy(0, top - start - SPACE_ABOVE);
}

/**
 * For what has taken the place of something shorter or longer: when it begins above the window, as browsers keep in
 * place what follows it, this leads to its beginning.
 */
export function scrollToStart(part: HTMLElement): void {
  if (part.getBoundingClientRect().top < 0) scrollToPart(part);
}

/** Scrolls a form to the highest of its fields that has an error, unless it can be seen. */
export default function scrollToError(errors: Errors): void {
  const field = findHighest(fieldNames(errors));
  if (field) scrollToPart(field);
}

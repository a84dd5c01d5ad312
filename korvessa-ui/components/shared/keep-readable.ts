import { getCombiningColor, getContrast, isSeenOn } from "korvessa-utilities/common/color";

/** A computed colour in the form that can be reckoned with. Browsers have one of their own for those that were mixed. */
function toRgba(color: string): string | undefined {
  if (color.startsWith("rgb")) return color;
  if (!color.startsWith("color(srgb ")) return undefined;
  const [red = 0, green = 0, blue = 0, alpha = 1] = (color.match(/[\d.e-]+/g) ?? []).map(Number);
  return `rgba(${[red, green, blue].map((part) => Math.round(part * 255)).join(", ")}, ${alpha})`;
}

const isOpaque = (color: string): boolean => !color.startsWith("rgba(") || color.endsWith(", 1)");

/** The colour behind an element's letters. Nobody can tell it where a picture lies behind them. */
function groundOf(element: Element | null): string | undefined {
  if (!element) return "#ffffff";
  const { backgroundColor, backgroundImage } = getComputedStyle(element);
  const color = backgroundImage === "none" ? toRgba(backgroundColor) : undefined;
  if (!color || isOpaque(color)) return color;
  const behind = groundOf(element.parentElement);
  return behind && getCombiningColor(color, behind);
}

/** What brings a colour of its own, and links on such a ground. */
const COLORED = "[style*='color'], [style*='background'], [color], [bgcolor]";
const LINKS = ":is([style*='background'], [bgcolor]) a";

/**
 * Texts bring colours along that were chosen for another page, such as black letters onto a dark one. Those that cannot
 * be read where they stand now give way to the page's own; on a ground that the text has brought as well, to black or
 * white.
 */
export function keepReadable(text: Element): void {
  for (const element of text.querySelectorAll<HTMLElement>(`${COLORED}, ${LINKS}`)) {
    const ground = groundOf(element);
    const isReadable = (): boolean => {
      const color = toRgba(getComputedStyle(element).color);
      return !ground || !color || isSeenOn(ground, color);
    };
    if (isReadable()) continue;
    element.style.color = "";
    element.removeAttribute("color");
    if (ground && !isReadable()) element.style.color = getContrast(ground);
  }
}

import { readStyle } from "./markup";
import { isElement, isParagraphTag } from "./parse";

const BLOCKS =
  /^(?:address|article|aside|blockquote|dd|div|dl|dt|figure|footer|h[1-6]|header|hr|li|main|mj-[a-z-]+|nav|ol|pre|section|table|t[dhr]|tbody|thead|ul)$/;

/** Whether a page shows the node on lines of its own. */
export const isLineOfItsOwn = (node: Node | null): boolean =>
  isElement(node) && (BLOCKS.test(node.localName) || isParagraphTag(node));

export const isLineEnd = (node: Node | null): boolean =>
  isLineOfItsOwn(node) || (isElement(node) && node.localName === "br");

function isAtEdge({ parentElement }: Node, neighbour: Node | null): boolean {
  if (neighbour) return isLineEnd(neighbour);
  return !parentElement || parentElement.localName === "body" || isLineOfItsOwn(parentElement);
}

/** Whether a reader sees the line breaks and blanks of the markup, as in code. */
function isAsWritten(element: Element | null): boolean {
  const decisive = element?.closest("pre, [style*='white-space']");
  const style = decisive && readStyle(decisive)["white-space"];
  return style ? style.startsWith("pre") : decisive?.localName === "pre";
}

/** Pages show only the first of several blanks. */
const keepBlanks = (text: string): string =>
  text.replaceAll("\t", "  ").replace(/ {2,}/g, (blanks) => "\u00a0".repeat(blanks.length));

/** A text as it is read: a line break in the markup is a blank between words, and nothing at the edge of a block. */
export function readTextOf(node: Node): string {
  if (node.nodeType !== 3) return "";
  const text = node.textContent ?? "";
  if (/[\n\t]| {2}/.test(text) && isAsWritten(node.parentElement)) return keepBlanks(text);
  if (!text.includes("\n")) return text;
  const blank = text.replace(/[^\S\u00a0]*\n[^\S\u00a0]*/g, " ");
  const start = isAtEdge(node, node.previousSibling) ? blank.replace(/^ /, "") : blank;
  return isAtEdge(node, node.nextSibling) ? start.replace(/ $/, "") : start;
}

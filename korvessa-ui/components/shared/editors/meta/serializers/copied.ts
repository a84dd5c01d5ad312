import { readStyle } from "./markup";
import { isParagraphTag, PARAGRAPH_TAG } from "./parse";
import { isLineEnd, isLineOfItsOwn } from "./white-space";

type Item = Readonly<{ depth: number; tag: "ol" | "ul"; place: Element; content: Element }>;

/** A number or a letter with a sign behind it. Everything else before an item is a bullet. */
const NUMBER = /^\W?[a-z\d]+[.)]/i;

const markerOf = (paragraph: Element): Element | undefined =>
  [...paragraph.querySelectorAll("[style]")].find(
    (element) => readStyle(element)["mso-list"]?.toLowerCase() === "ignore",
  );

/** Word writes an item as a paragraph whose style names its level, with the bullet as text before it. */
function readWordItem(paragraph: Element): Item | undefined {
  const depth = /\blevel(\d+)/.exec(readStyle(paragraph)["mso-list"] ?? "")?.[1];
  if (!depth || !isParagraphTag(paragraph)) return undefined;
  const marker = markerOf(paragraph);
  const tag = NUMBER.test(marker?.textContent.trim() ?? "") ? "ol" : "ul";
  marker?.remove();
  return { depth: Number(depth), tag, place: paragraph, content: paragraph };
}

/** In the browser it gives each item a list of its own. */
function readOnlineItem(item: Element): Item | undefined {
  const { parentElement: list } = item;
  const depth = Number(item.getAttribute("data-aria-level"));
  if (!depth || !list || list.children.length > 1) return undefined;
  const place = list.closest(".ListContainerWrapper") ?? list;
  return { depth, tag: list.localName === "ol" ? "ol" : "ul", place, content: item };
}

/** Makes lists of items that stand one after the other, each as deep as it says. */
function gatherItems(root: Element): void {
  let open: Element[] = [];
  for (const element of root.querySelectorAll("[style*='mso-list'], li[data-aria-level]")) {
    const item = element.localName === "li" ? readOnlineItem(element) : readWordItem(element);
    if (!item) continue;
    const { depth, tag, place, content } = item;
    if (place.previousElementSibling !== open[0]) open = [];
    open = open.slice(0, depth);
    if (open.length === depth && open.at(-1)?.localName !== tag) open.pop();
    if (open.length < depth) {
      const list = root.ownerDocument.createElement(tag);
      const around = open.at(-1);
      if (around) around.append(list);
      else place.before(list);
      open.push(list);
    }
    const line = root.ownerDocument.createElement("li");
    line.append(...content.childNodes);
    open.at(-1)?.append(line);
    place.remove();
  }
}

/** Nobody joins more cells than these by hand. */
const MOST = 30;

/** Our tables have no cells that span others: empty ones take their place, so that columns stay columns. */
function splitCells({ rows }: HTMLTableElement): void {
  [...rows].forEach((row, index) => {
    for (let column = 0; column < row.cells.length; column++) {
      const cell = row.cells[column];
      if (!cell) continue;
      const width = Math.min(cell.colSpan, MOST);
      const height = Math.min(cell.rowSpan || Infinity, rows.length - index);
      cell.removeAttribute("colspan");
      cell.removeAttribute("rowspan");
      for (let down = 0; down < height; down++)
        for (let right = down > 0 ? 0 : 1; right < width; right++) {
          const below = rows[index + down];
          below?.insertCell(Math.min(column + right, below.cells.length));
        }
    }
  });
}

/** Code editors, and some that write on the web, copy an empty line as a break between two blocks. */
function keepEmptyLines(root: Element): void {
  for (const lineBreak of root.querySelectorAll("br"))
    if (isLineOfItsOwn(lineBreak.previousSibling) && isLineEnd(lineBreak.nextSibling))
      lineBreak.replaceWith(root.ownerDocument.createElement(PARAGRAPH_TAG));
}

/** Brings what was copied from a word processor into the form that pages have for the same. */
export function tidyCopied(root: Element): void {
  // Stand for the ends of paragraphs, with a blank inside.
  const ends = [...root.getElementsByTagName("o:p"), ...root.querySelectorAll(".EOP")];
  for (const end of ends) if (!end.textContent.trim()) end.remove();
  gatherItems(root);
  keepEmptyLines(root);
  for (const table of root.querySelectorAll("table")) splitCells(table);
}

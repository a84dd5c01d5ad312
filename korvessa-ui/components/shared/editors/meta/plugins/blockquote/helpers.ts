import {
  atEach,
  closest,
  isCollapsed,
  isOfType,
  wrapBareText,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Editor, Element, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { Range } from "korvessa-vendor/slate";
import { BLOCKQUOTE } from "./html";

const isQuote = isOfType(BLOCKQUOTE);

export const hasBlockquote = (editor: Editor): boolean => closest(editor, BLOCKQUOTE) !== undefined;

/** Puts the selected blocks into a quotation, or takes them out of the one that they are in. */
export function toggleBlockquote(editor: Editor): void {
  if (hasBlockquote(editor))
    return Transforms.unwrapNodes(editor, { match: isQuote, mode: "lowest", split: true });
  if (!editor.selection) return;
  const cells = cellsBetween(editor, editor.selection);
  if (cells.length > 0) return atEach(editor, cells, (at) => quoteCell(editor, at));
  // Whole lists go in, not some of their items.
  const match = (node: unknown, path: Path): boolean =>
    Element.isElement(node) &&
    Editor.isBlock(editor, node) &&
    (path.length === 1 || isCell(Editor.parent(editor, path)[0]));
  Transforms.wrapNodes(editor, { type: BLOCKQUOTE, children: [] }, { match, mode: "lowest" });
}

const isCell = isOfType("table-cell");

/** The cells of a selection that begins in one cell of a table and ends in another of the same. */
function cellsBetween(editor: Editor, { anchor, focus }: Range): Path[] {
  const [around] = Editor.node(editor, Path.common(anchor.path, focus.path));
  if (!isOfType("table", "table-row")(around)) return [];
  return [...Editor.nodes(editor, { match: isCell, mode: "lowest" })].map(([, path]) => path);
}

/** A quotation stands in a cell, not around it. */
function quoteCell(editor: Editor, at: Path): void {
  const cell = Node.get(editor, at);
  if (isCell(cell)) wrapBareText(editor, [cell, at]);
  const match = (_: unknown, path: Path): boolean => path.length === at.length + 1;
  Transforms.wrapNodes(editor, { type: BLOCKQUOTE, children: [] }, { at, match });
}

/** Enter in an empty paragraph of a quotation: it moves behind the outermost one. Answers whether there was one. */
export function leaveBlockquote(editor: Editor): boolean {
  const paragraph = closest(editor, "paragraph");
  if (!paragraph || !isCollapsed(editor) || !Editor.isEmpty(editor, paragraph[0])) return false;
  const [, at] = paragraph;
  const quotes = [...Editor.levels(editor, { at, match: isQuote })];
  const outermost = quotes[0]?.[1];
  if (!outermost) return false;
  Transforms.moveNodes(editor, { at, to: Path.next(outermost) });
  return true;
}

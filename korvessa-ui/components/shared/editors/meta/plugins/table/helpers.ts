import { closest, isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { createParagraph } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import { Editor, Node, Path, Point, Range, Transforms } from "korvessa-vendor/slate";
import type { NodeEntry } from "korvessa-vendor/slate";
import type { TablePart } from "korvessa-vendor/slate/nodes";

const isTable = isOfType("table");
const isRow = isOfType("table-row");
const isCell = isOfType("table-cell");

const createCell = (): TablePart => ({ type: "table-cell", children: [createParagraph()] });
const createRow = (columns: number): TablePart => ({
  type: "table-row",
  children: Array.from({ length: columns }, createCell),
});
export const createTable = (rows = 2, columns = 2): TablePart => ({
  type: "table",
  children: Array.from({ length: rows }, () => createRow(columns)),
});

/** The first table of the document. */
export const getTable = (editor: Editor): NodeEntry<TablePart> | undefined =>
  [...Editor.nodes(editor, { at: [], match: isTable })][0];

export const isSelectedInTable = (editor: Editor): boolean => closest(editor, "table") !== undefined;

type Place = Readonly<{ table: NodeEntry<TablePart>; row: Path; column: number }>;

function placeOf(editor: Editor): Place | undefined {
  const table = closest(editor, "table");
  const cell = closest(editor, "table-cell");
  return table && cell && { table, row: Path.parent(cell[1]), column: cell[1].at(-1) ?? 0 };
}

const rowsOf = ([table, path]: NodeEntry<TablePart>): [TablePart, Path][] =>
  table.children.flatMap((row, index) => (isRow(row) ? [[row, [...path, index]]] : []));

const selectStart = (editor: Editor, path: Path): void =>
  Transforms.select(editor, Editor.start(editor, path));

/** What the buttons do, each at the cell with the caret. The last row and the last column stay. */
const TABLE_OPERATIONS = {
  insertRow(editor: Editor, { row, table }: Place): void {
    const columns = Math.max(...rowsOf(table).map(([{ children }]) => children.length));
    Transforms.insertNodes(editor, createRow(columns), { at: Path.next(row) });
    selectStart(editor, Path.next(row));
  },
  removeRow(editor: Editor, { row, column, table }: Place): void {
    if (table[0].children.length < 2) return;
    Transforms.removeNodes(editor, { at: row });
    const left = row.at(-1) === table[0].children.length - 1 ? Path.previous(row) : row;
    const cells = Editor.node(editor, left)[0];
    // A stored table may have rows of different lengths.
    const last = isRow(cells) ? cells.children.length - 1 : 0;
    selectStart(editor, [...left, Math.min(column, last)]);
  },
  insertColumn(editor: Editor, { row, column, table }: Place): void {
    for (const [{ children }, path] of rowsOf(table))
      Transforms.insertNodes(editor, createCell(), { at: [...path, Math.min(column + 1, children.length)] });
    selectStart(editor, [...row, column + 1]);
  },
  removeColumn(editor: Editor, { row, column, table }: Place): void {
    const rows = rowsOf(table);
    if (rows.some(([{ children }]) => children.length < 2)) return;
    for (const [{ children }, path] of rows)
      if (column < children.length) Transforms.removeNodes(editor, { at: [...path, column] });
    selectStart(editor, [...row, Math.max(0, column - 1)]);
  },
} as const;

export type TableOperation = keyof typeof TABLE_OPERATIONS;

/** Without a caret in a table, the first one is changed at its start. */
export function changeTable(editor: Editor, operation: TableOperation): void {
  Editor.withoutNormalizing(editor, () => {
    const table = getTable(editor);
    if (!isSelectedInTable(editor) && table) selectStart(editor, table[1]);
    const place = placeOf(editor);
    if (place) TABLE_OPERATIONS[operation](editor, place);
  });
}

/** Goes to the next cell or the one before. Behind the last one a new row begins. */
export function moveToCell(editor: Editor, isBack: boolean): boolean {
  const place = placeOf(editor);
  if (!place) return false;
  const cells = [...Editor.nodes(editor, { at: place.table[1], match: isCell })].map(([, path]) => path);
  const index = cells.findIndex((path) => Path.equals(path, [...place.row, place.column]));
  const next = cells[index + (isBack ? -1 : 1)];
  if (next) selectStart(editor, next);
  else if (!isBack) {
    changeTable(editor, "insertRow");
    const row = closest(editor, "table-row");
    if (row) selectStart(editor, [...row[1], 0]);
  }
  return true;
}

const isWithinRows = (node: Node): boolean => isTable(node) || isRow(node);

/** The tables in which a selection begins and ends, as long as they are not around all of it. */
function tablesAtEdges(editor: Editor, selection: Range): [Path | undefined, Path | undefined] {
  const [start, end] = Range.edges(selection);
  const { length } = Path.common(start.path, end.path);
  const tableAt = ({ path }: Point): Path | undefined =>
    [...Editor.levels(editor, { at: path, match: isTable })].find(([, at]) => at.length > length)?.[1];
  return [tableAt(start), tableAt(end)];
}

/** A selection in pieces of which each lies in one cell, or outside of tables. Nothing when it does itself. */
function piecesOf(editor: Editor, selection: Range): Range[] | undefined {
  const [start, end] = Range.edges(selection);
  const common = Path.common(start.path, end.path);
  if (isWithinRows(Node.get(editor, common))) {
    // Also what is around the rows is looked at: a table may stand in a cell.
    const match = (node: Node, path: Path): boolean => path.length > common.length && isCell(node);
    return [...Editor.nodes(editor, { at: common, match, mode: "highest" })].flatMap(
      ([, path]) => Range.intersection(selection, Editor.range(editor, path)) ?? [],
    );
  }
  const [first, last] = tablesAtEdges(editor, selection);
  if (!first && !last) return undefined;
  const anchor = first ? Editor.after(editor, first) : start;
  const focus = last ? Editor.before(editor, last) : end;
  return [
    ...(first ? [{ anchor: start, focus: Editor.end(editor, first) }] : []),
    ...(anchor && focus ? [{ anchor, focus }] : []),
    ...(last ? [{ anchor: Editor.start(editor, last), focus: end }] : []),
  ];
}

/** The last piece goes first: so the places of the others hold. */
function deletePieces(editor: Editor, at: Range): void {
  if (!Point.isBefore(at.anchor, at.focus)) return;
  const pieces = piecesOf(editor, at);
  if (!pieces) return Transforms.delete(editor, { at });
  for (const piece of pieces.toReversed()) deletePieces(editor, piece);
}

/** Who selects the whole text means the empty paragraph too that stands behind a table at its end. */
function withLastParagraph(editor: Editor, selection: Range): Range {
  const [start, end] = Range.edges(selection);
  const last = editor.children.length - 1;
  const paragraph = editor.children[last];
  const isAll =
    end.path[0] === last - 1 &&
    Editor.isStart(editor, start, []) &&
    Editor.isEnd(editor, end, [last - 1]) &&
    paragraph !== undefined &&
    isOfType("paragraph")(paragraph) &&
    Editor.isEmpty(editor, paragraph);
  return isAll ? Editor.range(editor, []) : selection;
}

/**
 * Removes what is selected beyond the edge of a cell. Cells stay, unless their whole table goes. Answers whether there was
 * such an edge.
 */
export function clearCells(editor: Editor): boolean {
  if (!editor.selection || Range.isCollapsed(editor.selection) || !piecesOf(editor, editor.selection))
    return false;
  const selection = withLastParagraph(editor, editor.selection);
  const [anchor, focus] = Range.edges(selection);
  Editor.withoutNormalizing(editor, () => {
    const tables = tablesAtEdges(editor, selection).flatMap((table) => {
      const isWhole = table && Editor.edges(editor, table).every((point) => Range.includes(selection, point));
      return isWhole ? [Editor.pathRef(editor, table)] : [];
    });
    deletePieces(editor, { anchor, focus });
    Transforms.select(editor, anchor);
    for (const table of tables) {
      const at = table.unref();
      if (at) Transforms.removeNodes(editor, { at });
    }
  });
  return true;
}

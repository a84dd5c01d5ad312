import { closest, isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { createParagraph } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import { Editor, Path, Range, Transforms } from "korvessa-vendor/slate";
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
    selectStart(editor, [...left, column]);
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

/** Removes what is selected in several cells, and leaves the cells. Answers whether there were several. */
export function clearCells(editor: Editor): boolean {
  const { selection } = editor;
  if (!selection || Range.isCollapsed(selection)) return false;
  const cells = [...Editor.nodes(editor, { match: isCell })];
  if (cells.length < 2) return false;
  const [start] = Range.edges(selection);
  Editor.withoutNormalizing(editor, () => {
    for (const [, path] of cells) {
      const part = Range.intersection(selection, Editor.range(editor, path));
      if (part && Range.isExpanded(part)) Transforms.delete(editor, { at: part });
    }
    Transforms.select(editor, start);
  });
  return true;
}

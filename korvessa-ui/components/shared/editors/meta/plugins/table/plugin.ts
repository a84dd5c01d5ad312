import { closest, isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import type { EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { Editor, Point, Range, Transforms } from "korvessa-vendor/slate";
import { clearCells, createTable, moveToCell } from "./helpers";

const isTable = isOfType("table");

/** Whether a deletion would go beyond the cell with the caret. */
function isAtEdge(editor: Editor, edge: "start" | "end"): boolean {
  const cell = closest(editor, "table-cell");
  const { selection } = editor;
  if (!cell || !selection || Range.isExpanded(selection)) return false;
  return Point.equals(selection.anchor, Editor[edge](editor, cell[1]));
}

/** The document is one table, whatever happens: its cells hold the text. */
function keepTable(editor: Editor): boolean {
  const { children } = editor;
  const first = children.findIndex(isTable);
  if (first < 0) {
    Transforms.insertNodes(editor, createTable(1, 1), { at: [0], select: true });
    return true;
  }
  const stray = children.findIndex((_, index) => index !== first);
  if (stray < 0) return false;
  Transforms.removeNodes(editor, { at: [stray] });
  return true;
}

/** An editor with this plugin holds exactly one table. */
export const tablePlugin: EditorPlugin = {
  type: "table",
  extend(editor) {
    const { normalizeNode, deleteBackward, deleteForward, deleteFragment } = editor;
    editor.normalizeNode = (entry, options) => {
      if (entry[1].length > 0) normalizeNode(entry, options);
      else keepTable(editor);
    };
    editor.deleteBackward = (unit) => isAtEdge(editor, "start") || deleteBackward(unit);
    editor.deleteForward = (unit) => isAtEdge(editor, "end") || deleteForward(unit);
    editor.deleteFragment = (options) => clearCells(editor) || deleteFragment(options);
    editor.insertData = (data) => editor.insertTextData(data);
  },
  onKeyDown: (event, editor) =>
    event.key === "Tab" && !event.altKey && !event.ctrlKey && moveToCell(editor, event.shiftKey),
};

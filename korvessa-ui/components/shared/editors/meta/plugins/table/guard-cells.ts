import { closest } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Editor, Point, Range } from "korvessa-vendor/slate";
import { clearCells } from "./helpers";

/** Whether a deletion would go beyond the cell with the caret. */
function isAtEdge(editor: Editor, edge: "start" | "end"): boolean {
  const cell = closest(editor, "table-cell");
  const { selection } = editor;
  if (!cell || !selection || Range.isExpanded(selection)) return false;
  return Point.equals(selection.anchor, Editor[edge](editor, cell[1]));
}

/** Deleting empties cells, and never joins them with others: a stored text may hold a table in any editor. */
export function guardCells(editor: Editor): void {
  const { deleteBackward, deleteForward, deleteFragment } = editor;
  editor.deleteBackward = (unit) => {
    if (!isAtEdge(editor, "start")) deleteBackward(unit);
  };
  editor.deleteForward = (unit) => {
    if (!isAtEdge(editor, "end")) deleteForward(unit);
  };
  editor.deleteFragment = (options) => {
    if (!clearCells(editor)) deleteFragment(options);
  };
}

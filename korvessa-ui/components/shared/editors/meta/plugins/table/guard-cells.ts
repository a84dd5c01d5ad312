import { isCollapsed, isOfType, outerBlock } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Editor, Element, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { Point } from "korvessa-vendor/slate";
import { clearCells } from "./helpers";

const isCell = isOfType("table-cell");

const cellAt = (editor: Editor, at: Point): Path => Editor.above(editor, { at, match: isCell })?.[1] ?? [];

/**
 * Whether a deletion would bring text of a cell to another one, or to what stands beside the table. An empty paragraph
 * there goes all the same.
 */
function staysApart(editor: Editor, side: "before" | "after"): boolean {
  const { selection } = editor;
  const next = selection && isCollapsed(editor) && Editor[side](editor, selection.anchor);
  if (!next) return false;
  const cell = cellAt(editor, selection.anchor);
  if (Path.equals(cell, cellAt(editor, next))) return false;
  const at = outerBlock(editor, selection.anchor.path);
  const block = Node.get(editor, at);
  if (cell.length === 0 && Element.isElement(block) && Editor.isEmpty(editor, block)) {
    Transforms.select(editor, next);
    Transforms.removeNodes(editor, { at });
  }
  return true;
}

/** Deleting empties cells, and never joins them with others: a stored text may hold a table in any editor. */
export function guardCells(editor: Editor): void {
  const { deleteBackward, deleteForward, deleteFragment, insertBreak, insertFragment, insertText } = editor;
  editor.deleteBackward = (unit) => {
    if (!staysApart(editor, "before")) deleteBackward(unit);
  };
  editor.deleteForward = (unit) => {
    if (!staysApart(editor, "after")) deleteForward(unit);
  };
  editor.deleteFragment = (options) => {
    if (!clearCells(editor)) deleteFragment(options);
  };
  // Whatever takes the place of a selection deletes it in its own way.
  editor.insertText = (text, options) => {
    if (!options?.at) clearCells(editor);
    insertText(text, options);
  };
  editor.insertBreak = () => {
    clearCells(editor);
    insertBreak();
  };
  editor.insertFragment = (fragment, options) => {
    if (!options?.at) clearCells(editor);
    insertFragment(fragment, options);
  };
}

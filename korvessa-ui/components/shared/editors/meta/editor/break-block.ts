import { insertBlock } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/helpers";
import { isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
import type { KeyboardEvent } from "korvessa-vendor/react";
import { Editor, Path, Transforms } from "korvessa-vendor/slate";
import { closest, isCollapsed, wrapBareText } from "./helpers";

/** What Enter does where a block is not just cut in two. Answers whether this was such a place. */
export function breakBlock(editor: Editor): boolean {
  const { selection } = editor;
  if (!selection) return false;
  const held = Editor.void(editor, { at: selection.focus });
  if (held) {
    const [node, path] = held;
    if (isInlineNode(node)) {
      const after = Editor.after(editor, path);
      if (after) Transforms.select(editor, after);
      if (after) Transforms.splitNodes(editor, { always: true });
    } else insertBlock(editor, Path.next(path));
    return true;
  }
  const cell = closest(editor, "table-cell");
  // Else the cell itself would be cut in two.
  if (cell && wrapBareText(editor, cell)) return false;
  const paragraph = closest(editor, "paragraph");
  if (!paragraph || !isCollapsed(editor)) return false;
  const [{ subtype, alignment }, path] = paragraph;
  const isEndOfHeading = subtype !== "normal" && Editor.isEnd(editor, selection.focus, path);
  if (isEndOfHeading) insertBlock(editor, Path.next(path), { alignment });
  return isEndOfHeading;
}

/**
 * Enter on a picture or token that is selected: within a text browsers report the key alone, and no input. Answers whether
 * it was that.
 */
export function breakAtHeld({ key, shiftKey }: KeyboardEvent, editor: Editor): boolean {
  const isHeld = key === "Enter" && !shiftKey && Editor.void(editor) !== undefined;
  if (isHeld) editor.insertBreak();
  return isHeld;
}

import { insertBlock } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/helpers";
import { isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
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
      if (after) Transforms.splitNodes(editor, { at: after, always: true });
      if (after) Transforms.move(editor);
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

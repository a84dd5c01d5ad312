import { insertBlock } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/helpers";
import { createParagraph } from "korvessa-ui/components/shared/editors/meta/plugins/paragraph/html";
import { isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
import { Editor, Path, Transforms } from "korvessa-vendor/slate";
import { closest, isCollapsed } from "./helpers";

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
  if (cell?.[0].children.every(isInlineNode)) {
    // A cell with bare text would be cut in two itself.
    Transforms.wrapNodes(
      editor,
      { ...createParagraph(), children: [] },
      {
        at: cell[1],
        match: (_, path) => path.length === cell[1].length + 1,
      },
    );
    return false;
  }
  const paragraph = closest(editor, "paragraph");
  if (!paragraph || !isCollapsed(editor)) return false;
  const [{ subtype, alignment }, path] = paragraph;
  const isEndOfHeading = subtype !== "normal" && Editor.isEnd(editor, selection.focus, path);
  if (isEndOfHeading) insertBlock(editor, Path.next(path), { alignment });
  return isEndOfHeading;
}

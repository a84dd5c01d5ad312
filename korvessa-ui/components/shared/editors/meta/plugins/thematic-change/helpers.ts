/*
 * Puts a rule into the document or takes it away, and leaves the caret in the text behind a new
 * one. The toggle removes the rule at the selection if there is one, and otherwise inserts one
 * beside the outer block.
 */
import { closest, isOfType, outerBlock } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import { createRule, THEMATIC_CHANGE } from "./html";

export const getBlock = (editor: Editor) => closest(editor, THEMATIC_CHANGE);

/** Puts a rule beside the block at the caret; a paragraph with text on both sides of the caret is split. */
export function insertBlock(editor: Editor): void {
  const { selection } = editor;
  if (!selection) return;
  let place: Path = [];
  Editor.withoutNormalizing(editor, () => {
    Transforms.collapse(editor, { edge: "end" });
    let at = outerBlock(editor, selection.focus.path);
    const caret = editor.selection?.focus;
    const isText = isOfType("paragraph")(Node.get(editor, at));
    // For "abcd" in block [2], a caret at offset 2 splits it and the rule goes to [3], between the
    // halves. At the end it goes to [3] without a split. At the start, or in an empty paragraph,
    // it takes [2] and the paragraph moves down.
    if (caret && isText && !Editor.isStart(editor, caret, at)) {
      if (!Editor.isEnd(editor, caret, at)) Transforms.splitNodes(editor);
      at = Path.next(at);
    } else if (!isText) at = Path.next(at);
    Transforms.insertNodes(editor, createRule(), { at });
    place = at;
  });
  // This stands behind the batch, so it sees the normalized document. Without a paragraph or list
  // item behind the rule the selection stays as it is.
  const next = Editor.next(editor, { at: place, match: isOfType("paragraph", "list-item") });
  if (next && !Editor.isStart(editor, editor.selection?.focus ?? Editor.end(editor, []), next[1]))
    Transforms.select(editor, Editor.start(editor, next[1]));
}

export function toggleBlock(editor: Editor): void {
  const rule = getBlock(editor);
  if (rule) Transforms.removeNodes(editor, { at: rule[1] });
  else insertBlock(editor);
}

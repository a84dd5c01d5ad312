/*
 * Moves the selected blocks right or left, each kind in its own way: list items change their depth
 * through the list helpers, while paragraphs gain or lose blanks at their beginning. A mixed
 * selection gets both in one call. The two questions about existing indents serve the caller, to
 * enable the button and to decide what Backspace does.
 */
import {
  atEach,
  isCollapsed,
  selectedBlocks,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import {
  canDecreaseDepth,
  decreaseListDepthStrategy,
  increaseListDepthStrategy,
} from "korvessa-ui/components/shared/editors/meta/plugins/list/helpers";
import { Editor, Node, Transforms } from "korvessa-vendor/slate";
import type { Path } from "korvessa-vendor/slate";

/**
 * The checks in hasCloseIndent count with a literal 2, so the length here cannot change alone.
 */
export const TAB_CHARACTER = "  ";

const selectedParagraphs = (editor: Editor): Path[] =>
  selectedBlocks(editor).flatMap(([{ type }, path]) => (type === "paragraph" ? [path] : []));

const isIndented = (editor: Editor, path: Path): boolean =>
  Editor.string(editor, path).startsWith(TAB_CHARACTER);

/** Whether something of the selection can move to the left. */
export const hasIndent = (editor: Editor): boolean =>
  canDecreaseDepth(editor) || selectedParagraphs(editor).some((path) => isIndented(editor, path));

/** Whether the caret stands within the blanks before a text, beside two of them. */
export function hasCloseIndent(editor: Editor): boolean {
  const { selection } = editor;
  if (!selection || !isCollapsed(editor)) return false;
  const { path, offset } = selection.anchor;
  const text = Node.string(Node.get(editor, path));
  // Gives -1 when there are only blanks, and then any caret position will do. In four blanks
  // followed by "ab", offset 2 counts, but offset 4 does not, as the text begins there.
  const first = text.search(/\S/);
  if (first >= 0 && first <= offset) return false;
  return (
    text.slice(offset, offset + 2) === TAB_CHARACTER ||
    (offset >= 2 && text.slice(offset - 2, offset) === TAB_CHARACTER)
  );
}

/** Moves list items a level deeper, and paragraphs by two blanks. */
export function applyIndent(editor: Editor): void {
  const paragraphs = selectedParagraphs(editor);
  increaseListDepthStrategy(editor);
  // A mere caret gets the blanks where it stands, even in the middle of a text. With a range they
  // go to the start of each paragraph, since inserting at the selection would replace what is
  // selected.
  if (isCollapsed(editor)) {
    if (paragraphs.length > 0) Transforms.insertText(editor, TAB_CHARACTER);
    return;
  }
  atEach(editor, paragraphs, (path) =>
    Transforms.insertText(editor, TAB_CHARACTER, { at: Editor.start(editor, path) }),
  );
}

export function applyOutdent(editor: Editor): void {
  // Paragraphs without the blanks drop out, because the deletion below takes two characters
  // whatever they are.
  const paragraphs = selectedParagraphs(editor).filter((path) => isIndented(editor, path));
  decreaseListDepthStrategy(editor);
  atEach(editor, paragraphs, (path) =>
    Transforms.delete(editor, { at: Editor.start(editor, path), distance: TAB_CHARACTER.length }),
  );
}

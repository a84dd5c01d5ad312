import { Range, Transforms } from "korvessa-vendor/slate";
import type { Editor } from "korvessa-vendor/slate";
import { ReactEditor } from "korvessa-vendor/slate-react";

/**
 * Takes over what the browser has selected. The library hears of it a moment later: too late for somebody who selects a
 * word and presses the next keys at once.
 */
export function syncSelection(editor: Editor): void {
  const selection = ReactEditor.getWindow(editor).getSelection();
  if (!selection?.anchorNode || !ReactEditor.hasSelectableTarget(editor, selection.anchorNode)) return;
  const range = ReactEditor.toSlateRange(editor, selection, { exactMatch: false, suppressThrow: true });
  if (range && !(editor.selection && Range.equals(range, editor.selection))) Transforms.select(editor, range);
}

import { syncSelection } from "korvessa-ui/components/shared/editors/meta/editor/sync-selection";
import { Editor, Node, Transforms } from "korvessa-vendor/slate";
import type { Point } from "korvessa-vendor/slate";
import { ReactEditor } from "korvessa-vendor/slate-react";
import type { RichNode } from "korvessa-vendor/slate/nodes";

/** The same place in another text, or its end where that has no such place. */
function placeIn(editor: Editor, { path, offset }: Point): Point {
  const node = Node.has(editor, path) ? Node.get(editor, path) : undefined;
  if (!node || !("text" in node)) return Editor.end(editor, []);
  return { path, offset: Math.min(offset, node.text.length) };
}

/**
 * Shows another text. It cannot be undone: it did not come from here. Whoever has put the caret into the old one, as a
 * profile arrives for example, goes on at the same place.
 */
export function replaceText(editor: Editor, nodes: RichNode[]): void {
  const isInUse = ReactEditor.isFocused(editor);
  if (isInUse) syncSelection(editor);
  const { selection } = editor;
  Transforms.deselect(editor);
  editor.children = nodes;
  editor.history = { undos: [], redos: [] };
  if (isInUse && selection) Transforms.select(editor, placeIn(editor, selection.focus));
  editor.onChange();
}

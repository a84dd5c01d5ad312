import { selectedBlocks } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import type { EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import type { Alignment } from "korvessa-ui/components/shared/editors/meta/plugins/alignment/helpers";
import { Transforms } from "korvessa-vendor/slate";
import type { Editor } from "korvessa-vendor/slate";
import type { Subtype } from "korvessa-vendor/slate/nodes";

export type DefaultSettings = Readonly<{
  alignment?: Alignment | undefined;
  paragraph?: Subtype | undefined;
}>;

/** Gives the blocks that somebody writes in the alignment of the text around them, where they have none. */
export function applyDefaultsToBlock(editor: Editor, { alignment }: DefaultSettings): void {
  if (!alignment) return;
  for (const [block, at] of selectedBlocks(editor))
    if (!block.alignment) Transforms.setNodes(editor, { alignment }, { at });
}

/** Only what is typed is aligned: a text that somebody just looks at stays as it is. */
export const defaultSettingsPlugin = (settings: DefaultSettings): EditorPlugin => ({
  type: "default-settings",
  extend(editor) {
    const { insertText } = editor;
    editor.insertText = (text, options) => {
      insertText(text, options);
      applyDefaultsToBlock(editor, settings);
    };
  },
});

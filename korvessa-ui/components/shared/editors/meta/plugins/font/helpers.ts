import { isCollapsed, selectedBlocks } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { selectedTexts } from "korvessa-ui/components/shared/editors/meta/plugins/marks/helpers";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import { Editor, Text, Transforms } from "korvessa-vendor/slate";
import type { Font, FontMark } from "korvessa-vendor/slate/nodes";

/** The font of the first selected character that has one, or of what is typed next. */
export const getMark = (editor: Editor): FontMark | undefined =>
  isCollapsed(editor)
    ? Editor.marks(editor)?.font
    : selectedTexts(editor).find(({ font }) => font !== undefined)?.font;

/** The font of the paragraph or list item at the selection. */
export const getScopedFont = (editor: Editor): Font | undefined => selectedBlocks(editor)[0]?.[0].font;

/** Gives the selection one value of a font; the others stay, for each character its own. Nothing takes it away. */
export function markStrategy(editor: Editor, change: FontMark): void {
  const changed = (font: FontMark | undefined): FontMark | undefined => {
    const next = compact({ ...font, ...change });
    return Object.keys(next).length > 0 ? next : undefined;
  };
  if (isCollapsed(editor)) {
    const font = changed(getMark(editor));
    if (font) Editor.addMark(editor, "font", font);
    else Editor.removeMark(editor, "font");
    return;
  }
  Editor.withoutNormalizing(editor, () => {
    // Cuts the texts at the selection's edges, so that each is selected as a whole or not at all.
    Transforms.setNodes(editor, {}, { match: Text.isText, split: true });
    const texts = [...Editor.nodes(editor, { match: Text.isText })];
    const selected = new Set(selectedTexts(editor));
    for (const [text, at] of texts)
      if (selected.has(text)) Transforms.setNodes(editor, { font: changed(text.font) }, { at });
  });
}

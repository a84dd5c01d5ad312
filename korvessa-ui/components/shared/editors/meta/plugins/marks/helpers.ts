import { getScopedBlocks, isCollapsed } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { Editor, Point, Range, Text, Transforms } from "korvessa-vendor/slate";
import type { Path } from "korvessa-vendor/slate";
import type { MarkName, TextRun } from "korvessa-vendor/slate/nodes";

/** The selected texts; not those that the selection only touches at an edge. */
export function selectedTexts(editor: Editor): TextRun[] {
  const { selection } = editor;
  if (!selection) return [];
  const texts = [...Editor.nodes(editor, { match: Text.isText })];
  return texts.flatMap(([text, path]) => {
    const part = Range.intersection(selection, Editor.range(editor, path));
    return part && Range.isExpanded(part) ? text : [];
  });
}

/** Whether the selection, or what is typed next, has the mark: one character that has it is enough. */
export const hasMark = (editor: Editor, mark: MarkName): boolean =>
  isCollapsed(editor)
    ? Boolean(Editor.marks(editor)?.[mark])
    : selectedTexts(editor).some((text) => text[mark]);

/** An item is selected as a whole when no character of it is left out. */
export function isListItemSelected(editor: Editor, path: Path): boolean {
  const { selection } = editor;
  if (!selection) return false;
  const [start, end] = Range.edges(selection);
  const [first, last] = Editor.edges(editor, path);
  return !Point.isAfter(start, first) && !Point.isBefore(end, last);
}

/** These two also hold for the bullet or number of an item that is selected as a whole. */
const OF_ITEMS: readonly MarkName[] = ["bold", "italic"];

/** Sets or removes a mark over the selection, or for what is typed next. */
export function markStrategy(editor: Editor, mark: MarkName): void {
  const isSet = hasMark(editor, mark);
  Editor.withoutNormalizing(editor, () => {
    if (OF_ITEMS.includes(mark))
      for (const [, at] of getScopedBlocks(editor))
        if (isListItemSelected(editor, at))
          Transforms.setNodes(editor, { [mark]: isSet ? undefined : true }, { at });
    if (isSet) Editor.removeMark(editor, mark);
    else Editor.addMark(editor, mark, true);
  });
}

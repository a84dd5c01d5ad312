import { isCollapsed } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { isAltShift } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarSelect } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-select";
import { Editor, Path, Transforms } from "korvessa-vendor/slate";
import { useSlate } from "korvessa-vendor/slate-react";
import type { Subtype } from "korvessa-vendor/slate/nodes";
import { PARAGRAPH, PARAGRAPH_CLASS, PARAGRAPH_CLASSES, PARAGRAPH_OPTIONS, SUBTYPES } from "./constants";
import { getBlock, getSubtype, setSubtype } from "./helpers";

const isSubtype = (value: unknown): value is Subtype => SUBTYPES.some((subtype) => subtype === value);

/** Cuts a paragraph in two that stand close to each other, or, with Enter, apart again. */
function breakSoftly(editor: Editor, isSoft: boolean): boolean {
  const paragraph = getBlock(editor);
  if (!paragraph || !isCollapsed(editor) || (!isSoft && !paragraph[0].softBreak)) return false;
  const [, at] = paragraph;
  Transforms.splitNodes(editor, { always: true });
  Transforms.setNodes(editor, { softBreak: isSoft || undefined }, { at });
  return true;
}

/** A paragraph that takes in the next one ends where that one ended. */
function joinSoftly(editor: Editor): boolean {
  const paragraph = getBlock(editor);
  const { selection } = editor;
  if (!paragraph || !selection || !isCollapsed(editor)) return false;
  const [{ softBreak }, path] = paragraph;
  if (!Path.hasPrevious(path) || !Editor.isStart(editor, selection.focus, path)) return false;
  const at = Path.previous(path);
  const [previous] = Editor.node(editor, at);
  if (!("type" in previous) || previous.type !== PARAGRAPH || !previous.softBreak) return false;
  Editor.withoutNormalizing(editor, () => {
    Transforms.setNodes(editor, { softBreak }, { at });
    Transforms.mergeNodes(editor, { at: path });
  });
  return true;
}

/**
 * With soft breaks, Shift and Enter end a paragraph without the space behind it; else they put in a line break. Those of
 * a stored text can be taken out again in any editor.
 */
const paragraphPlugin = ({ enableSoftBreak = false } = {}): EditorPlugin => ({
  type: PARAGRAPH,
  onKeyDown(event, editor) {
    const subtype = SUBTYPES.find((_, index) => isAltShift(event, String(index)));
    if (subtype) {
      setSubtype(editor, subtype);
      return true;
    }
    if (event.key === "Enter")
      return (enableSoftBreak || !event.shiftKey) && breakSoftly(editor, event.shiftKey);
    return event.key === "Backspace" && joinSoftly(editor);
  },
});

const OPTIONS = SUBTYPES.map((subtype) => ({ key: subtype, text: PARAGRAPH_OPTIONS[subtype] }));

const drawOption = (text: string, key: string | number) => (
  <span className={isSubtype(key) ? `${PARAGRAPH_CLASS} ${PARAGRAPH_CLASSES[key]}` : undefined}>{text}</span>
);

const ParagraphPicker = () => (
  <ToolbarSelect
    className="paragraph-picker"
    aria-label="Kind of paragraph"
    options={OPTIONS}
    optionRenderer={drawOption}
    value={getSubtype(useSlate()) ?? "normal"}
    onChoose={(editor, value) => isSubtype(value) && setSubtype(editor, value)}
  />
);

export const paragraphControls: EditorControl = { plugin: paragraphPlugin(), Control: ParagraphPicker };

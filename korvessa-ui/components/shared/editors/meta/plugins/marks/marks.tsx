/*
 * Connects the marks of characters to the keyboard and the toolbar. Key presses and buttons both
 * end in markStrategy, and the table of marks supplies the keys, labels and icons.
 */
import { isCommand } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";
import type { MarkName } from "korvessa-vendor/slate/nodes";
import { MARK_NAMES, MARKS } from "./constants";
import { hasMark, markStrategy } from "./helpers";

const marksPlugin: EditorPlugin = {
  type: "marks",
  onKeyDown(event, editor) {
    // Strikethrough, superscript and subscript have no key, so the first test keeps them from
    // being compared with the event.
    const mark = MARK_NAMES.find((name) => MARKS[name].key && isCommand(event, MARKS[name].key));
    if (mark) markStrategy(editor, mark);
    return mark !== undefined;
  },
};

const MarkButton = ({ mark }: Readonly<{ mark: MarkName }>) => {
  // Subscribes the button to the editor, so that isActive is worked out anew when the selection or
  // the marks change.
  const editor = useSlate();
  const { label, icon, key } = MARKS[mark];
  return (
    <ToolbarButton
      className={`${mark}-button`}
      label={label}
      icon={icon}
      keys={key && `Ctrl+${key.toUpperCase()}`}
      isActive={ReactEditor.isFocused(editor) && hasMark(editor, mark)}
      onPress={() => markStrategy(editor, mark)}
    />
  );
};

/** The marks of characters. Whatever buttons are shown, the keys of all marks work. */
export const markControls = (shown: Readonly<{ [Name in MarkName]?: boolean }> = {}): EditorControl => ({
  plugin: marksPlugin,
  // Each call of markControls makes a new component type. Called during a render, it would have
  // React mount the buttons afresh each time; call it once outside.
  Control: () => (
    <div className="editor-button-group">
      {MARK_NAMES.filter((mark) => shown[mark] ?? true).map((mark) => (
        <MarkButton key={mark} mark={mark} />
      ))}
    </div>
  ),
});

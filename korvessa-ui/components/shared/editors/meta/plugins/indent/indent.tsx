import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import type { Editor } from "korvessa-vendor/slate";
import { useSlate } from "korvessa-vendor/slate-react";
import { applyIndent, applyOutdent, hasCloseIndent, hasIndent } from "./helpers";

/**
 * The texts that the next Tab leaves: after Escape, and as long as somebody has only come there with Tab. So nobody who
 * uses the keyboard alone is caught in a text, or indents it on their way through a form.
 */
const leaving = new WeakSet<Editor>();

/** Those in which the Tab that is still pressed was pressed. */
const pressing = new WeakSet<Editor>();

const indentPlugin: EditorPlugin = {
  type: "indent",
  onKeyDown(event, editor) {
    if (event.key === "Shift") return false;
    const isLeaving = leaving.delete(editor);
    if (event.key === "Escape") leaving.add(editor);
    const isTab = event.key === "Tab" && !event.altKey && !event.ctrlKey && !isLeaving;
    if (isTab) pressing.add(editor);
    if ((isTab && event.shiftKey) || (event.key === "Backspace" && hasCloseIndent(editor)))
      applyOutdent(editor);
    else if (isTab) applyIndent(editor);
    else return false;
    return true;
  },
  onKeyUp(event, editor) {
    if (event.key === "Tab" && !pressing.delete(editor)) leaving.add(editor);
  },
};

const IndentButtons = () => (
  <div className="indent-button-set editor-button-group">
    <ToolbarButton className="indent-button" label="Indent" icon="indent" keys="Tab" onPress={applyIndent} />
    <ToolbarButton
      className="outdent-button"
      label="Outdent"
      icon="outdent"
      keys="Shift+Tab"
      disabled={!hasIndent(useSlate())}
      onPress={applyOutdent}
    />
  </div>
);

export const indentControls: EditorControl = { plugin: indentPlugin, Control: IndentButtons };

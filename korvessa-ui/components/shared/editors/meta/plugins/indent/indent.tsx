import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import type { Editor } from "korvessa-vendor/slate";
import { useSlate } from "korvessa-vendor/slate-react";
import { applyIndent, applyOutdent, hasCloseIndent, hasIndent } from "./helpers";

/** After Escape the next Tab leaves the text: nobody who uses the keyboard alone is caught in it. */
const leaving = new WeakSet<Editor>();

const indentPlugin: EditorPlugin = {
  type: "indent",
  onKeyDown(event, editor) {
    const isLeaving = leaving.delete(editor);
    if (event.key === "Escape") leaving.add(editor);
    const isTab = event.key === "Tab" && !event.altKey && !event.ctrlKey && !isLeaving;
    if ((isTab && event.shiftKey) || (event.key === "Backspace" && hasCloseIndent(editor)))
      applyOutdent(editor);
    else if (isTab) applyIndent(editor);
    else return false;
    return true;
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

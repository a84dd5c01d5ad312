/*
 * Binds indenting to the keyboard and to a pair of toolbar buttons, both of which end in the same
 * two helpers.
 */
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { useSlate } from "korvessa-vendor/slate-react";
import { applyIndent, applyOutdent, hasCloseIndent, hasIndent } from "./helpers";

const indentPlugin: EditorPlugin = {
  type: "indent",
  takesTab: true,
  onKeyDown(event, editor) {
    // With Alt or Ctrl held, Tab is left alone, as browsers and systems use those for switching.
    const isTab = event.key === "Tab" && !event.altKey && !event.ctrlKey;
    // Backspace outdents only beside blanks that lead the text; elsewhere it falls through to
    // false and deletes as usual.
    if ((isTab && event.shiftKey) || (event.key === "Backspace" && hasCloseIndent(editor)))
      applyOutdent(editor);
    else if (isTab) applyIndent(editor);
    else return false;
    return true;
  },
};

/**
 * Subscribing with useSlate renders the buttons again on each editor change, which keeps the
 * disabled state of Outdent current.
 */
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

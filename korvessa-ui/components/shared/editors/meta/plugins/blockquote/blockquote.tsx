/*
 * Toggles a quotation by button or key and changes what Enter does inside one. The button and the
 * key share `toggleBlockquote`, while Enter goes through `leaveBlockquote`.
 */
import { isAltShift } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { useSlate } from "korvessa-vendor/slate-react";
import { hasBlockquote, leaveBlockquote, toggleBlockquote } from "./helpers";

const blockquotePlugin: EditorPlugin = {
  type: "blockquote",
  extend(editor) {
    // The earlier function is kept before it is replaced; calling `editor.insertBreak` from within
    // the new one would never end. It runs only if no paragraph was moved out, so one Enter does
    // one thing.
    const { insertBreak } = editor;
    editor.insertBreak = () => {
      if (!leaveBlockquote(editor)) insertBreak();
    };
  },
  onKeyDown(event, editor) {
    const isToggle = isAltShift(event, "q");
    if (isToggle) toggleBlockquote(editor);
    return isToggle;
  },
};

const BlockquoteButton = () => (
  <ToolbarButton
    className="blockquote-button"
    label="Quotation"
    icon="quote-right"
    keys="Alt+Shift+Q"
    isActive={hasBlockquote(useSlate())}
    onPress={toggleBlockquote}
  />
);

export const blockquoteControls: EditorControl = { plugin: blockquotePlugin, Control: BlockquoteButton };

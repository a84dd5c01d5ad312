/*
 * Makes lists work in the editor: Enter and Backspace can take an item out of its list, and two
 * shortcuts and two buttons toggle the kinds. The shortcuts and buttons share the same strategies
 * from the helpers.
 */
import { isAltShift } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { useSlate } from "korvessa-vendor/slate-react";
import {
  getListKind,
  leaveEmptyItem,
  leaveFirstItem,
  orderedListStrategy,
  unorderedListStrategy,
} from "./helpers";

const listPlugin: EditorPlugin = {
  type: "list",
  // Not by the keys: those of a phone's keyboard often have no names.
  extend(editor) {
    // Keeps the earlier methods before they are replaced, as the new ones fall back on them.
    // Reading them later would make each call itself without end.
    const { insertBreak, deleteBackward } = editor;
    editor.insertBreak = () => {
      if (!leaveEmptyItem(editor)) insertBreak();
    };
    editor.deleteBackward = (unit) => {
      // The second check runs only if the first did nothing, so one Backspace takes an item out by
      // one step at most, and ordinary deletion happens only when neither applied.
      if (!leaveEmptyItem(editor) && !leaveFirstItem(editor)) deleteBackward(unit);
    };
  },
  onKeyDown(event, editor) {
    if (isAltShift(event, "u")) unorderedListStrategy(editor);
    else if (isAltShift(event, "o")) orderedListStrategy(editor);
    else return false;
    return true;
  },
};

const ListButtons = () => {
  // Outside a list the kind is undefined, so neither button is active.
  const kind = getListKind(useSlate());
  return (
    <div className="editor-button-group">
      <ToolbarButton
        className="list-button list-unordered-button"
        label="Bulleted list"
        icon="list-ul"
        keys="Alt+Shift+U"
        isActive={kind === "unordered-list"}
        onPress={unorderedListStrategy}
      />
      <ToolbarButton
        className="list-button list-ordered-button"
        label="Numbered list"
        icon="list-ol"
        keys="Alt+Shift+O"
        isActive={kind === "ordered-list"}
        onPress={orderedListStrategy}
      />
    </div>
  );
};

export const listControls: EditorControl = { plugin: listPlugin, Control: ListButtons };

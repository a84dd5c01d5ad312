/*
 * Ties links to Ctrl+K and to a toolbar button, which both run markStrategy on the editor, so the
 * key and the button cannot drift apart. The plugin also hands watchPendingLink to the editor as
 * its extension.
 */
import { isCommand } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { useSlate } from "korvessa-vendor/slate-react";
import { getInline, markStrategy, watchPendingLink } from "./helpers";
import { LINK } from "./html";

const linkPlugin: EditorPlugin = {
  type: LINK,
  extend: watchPendingLink,
  onKeyDown(event, editor) {
    const isToggle = isCommand(event, "k");
    if (isToggle) markStrategy(editor);
    return isToggle;
  },
};

const LinkButton = () => {
  // useSlate renders the button again when the editor changes, so label, icon and opensPanel
  // follow the caret.
  const isInLink = getInline(useSlate()) !== undefined;
  return (
    <ToolbarButton
      className="link-button"
      label={isInLink ? "Remove the link" : "Link"}
      icon={isInLink ? "unlink" : "link"}
      keys="Ctrl+K"
      opensPanel={!isInLink}
      onPress={markStrategy}
    />
  );
};

export const linkControls: EditorControl = { plugin: linkPlugin, Control: LinkButton };

/*
 * Offers the rule as a toolbar button that inserts or removes it.
 */
import type { EditorControl } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { useSlate } from "korvessa-vendor/slate-react";
import { getBlock, toggleBlock } from "./helpers";
import { THEMATIC_CHANGE } from "./html";

/**
 * useSlate renders the button again whenever the editor changes, so its active state follows the
 * selection.
 */
const ThematicChangeButton = () => (
  <ToolbarButton
    className="thematic-change-button"
    label="Horizontal line"
    icon="minus"
    isActive={getBlock(useSlate()) !== undefined}
    onPress={toggleBlock}
  />
);

export const thematicChangeControls: EditorControl = {
  plugin: { type: THEMATIC_CHANGE },
  Control: ThematicChangeButton,
};

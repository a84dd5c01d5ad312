/*
 * Offers three alignments by key and by button. Both ways end in `markStrategy`, so they change
 * the same blocks. Label, icon and key are all read from `ALIGNMENTS`, which keeps the hint on a
 * button in step with the key that works.
 */
import { isAltShift } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type {
  ControlProps,
  EditorControl,
  EditorPlugin,
} from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { useSlate } from "korvessa-vendor/slate-react";
import { ALIGNMENTS, hasAlignment, markStrategy } from "./helpers";
import type { Alignment } from "./helpers";

const NAMES: readonly Alignment[] = ["left", "center", "right"];

const alignmentPlugin: EditorPlugin = {
  type: "alignment",
  onKeyDown(event, editor) {
    // For Alt+Shift+C `find` passes over "left" and stops at "center". Any other key gives
    // undefined: nothing is changed and the answer is false.
    const alignment = NAMES.find((name) => isAltShift(event, ALIGNMENTS[name].key));
    if (alignment) markStrategy(editor, alignment);
    return alignment !== undefined;
  },
};

const AlignmentButtons = ({ inheritedSettings }: ControlProps) => {
  // `useSlate` renders again on each change of the editor, which lets `isActive` follow the
  // selection.
  const editor = useSlate();
  return (
    <div className="editor-button-group">
      {NAMES.map((name) => (
        <ToolbarButton
          key={name}
          className={`alignment-button alignment-${name}-button`}
          label={ALIGNMENTS[name].label}
          icon={ALIGNMENTS[name].icon}
          keys={`Alt+Shift+${ALIGNMENTS[name].key.toUpperCase()}`}
          isActive={hasAlignment(editor, name, inheritedSettings?.alignment)}
          onPress={() => markStrategy(editor, name)}
        />
      ))}
    </div>
  );
};

export const alignmentControls: EditorControl = { plugin: alignmentPlugin, Control: AlignmentButtons };

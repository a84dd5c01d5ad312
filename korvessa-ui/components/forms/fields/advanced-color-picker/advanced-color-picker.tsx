/*
 * Shows two colour pickers side by side in the markup, one for the text and one for its highlight,
 * each with a button that takes the colour away. Nothing is kept here: the colours come in as
 * properties, and a choice or a removal goes out through the handler of its part. The parent has
 * to hand the new colour back for it to show.
 */
import { ColorPicker } from "korvessa-ui/components/forms/fields/color-picker/color-picker";
import { Icon } from "korvessa-ui/components/shared/icon";
import { clsx } from "korvessa-vendor/clsx";

type Report = (color: string | null) => void;

export type AdvancedColorPickerProps = Readonly<{
  className?: string | undefined;
  textColor?: string | null | undefined;
  highlightColor?: string | null | undefined;
  /** Gets the colour as a text, null when it is taken away. */
  onTextColorChange?: Report | undefined;
  onHighlightColorChange?: Report | undefined;
}>;

type PartProps = Readonly<{ label: string; color: string | null | undefined; onChange: Report | undefined }>;

/**
 * The label also names the group and, in lower case, the button: "Text colour" gives "Remove the
 * text colour". The button is off while there is no colour to remove.
 */
const Part = ({ label, color, onChange }: PartProps) => (
  <div className="advanced-color-picker_part" role="group" aria-label={label}>
    <span className="advanced-color-picker_label">{label}</span>
    <ColorPicker value={color} onChange={onChange} />
    <button
      type="button"
      className="advanced-color-picker_remove"
      aria-label={`Remove the ${label.toLowerCase()}`}
      disabled={!color}
      onClick={() => onChange?.(null)}
    >
      <Icon name="far fa-times" />
    </button>
  </div>
);

/** The colour of a text, and the one behind it. */
export const AdvancedColorPicker = ({
  className,
  textColor,
  highlightColor,
  onTextColorChange,
  onHighlightColorChange,
}: AdvancedColorPickerProps) => (
  <div className={clsx(className, "advanced-color-picker")}>
    <Part label="Text colour" color={textColor} onChange={onTextColorChange} />
    <Part label="Highlight colour" color={highlightColor} onChange={onHighlightColorChange} />
  </div>
);

export default AdvancedColorPicker;

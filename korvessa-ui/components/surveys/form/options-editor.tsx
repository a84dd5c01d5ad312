import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { AdvancedResponsePicker } from "korvessa-ui/components/shared/advanced-response-picker";
import { toOptions } from "korvessa-ui/components/shared/advanced-response-picker/options";
import type {
  PickerOption,
  PickerValue,
} from "korvessa-ui/components/shared/advanced-response-picker/options";

/** Colours that can be told from each other, also by those who see few of them. */
const COLOURS = [
  "#2185d0",
  "#f2711c",
  "#21ba45",
  "#a333c8",
  "#fbbd08",
  "#e03997",
  "#00b5ad",
  "#a5673f",
  "#767676",
];

/** Gives each option a colour that none of the others has, as long as there are some. */
function withColours(options: readonly PickerOption[]): PickerOption[] {
  const taken = new Set(options.map(({ color }) => color));
  return options.map((option, index) => {
    if (option.color) return option;
    const color = COLOURS.find((each) => !taken.has(each)) ?? COLOURS[index % COLOURS.length];
    taken.add(color);
    return { ...option, color };
  });
}

type Props = Readonly<{ value?: PickerValue; onChange?: (options: readonly PickerOption[]) => void }>;

/** What people can choose from, in its order. */
export const OptionsEditor = adapter<Props>(({ label, input: { value, onChange }, className, disabled }) => (
  <Label {...label} className={className} disabled={disabled}>
    <AdvancedResponsePicker
      value={toOptions(value)}
      onChange={(options) => onChange?.(withColours(options))}
      allowNewOption
      allowMultiple
      disabled={disabled}
    />
  </Label>
));

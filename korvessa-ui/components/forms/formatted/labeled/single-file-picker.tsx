import { SingleFilePickerField } from "korvessa-ui/components/forms/fields/single-file-picker/single-file-picker";
import type { SingleFilePickerProps } from "korvessa-ui/components/forms/fields/single-file-picker/single-file-picker";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";

/** The control takes what the form says under `field`, and what is said of the field itself. */
export const LabeledSingleFilePicker = adapter<SingleFilePickerProps>(
  ({ label, input, disabled, className }) => (
    <Label {...label} disabled={disabled} className={className}>
      <SingleFilePickerField {...input} disabled={disabled ?? input.disabled} />
    </Label>
  ),
);

/*
 * Puts the select into a labelled frame: `label` and `className` go to the frame, `input` to the
 * select. Of `disabled`, only one merged into `input` reaches the control.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";

export const LabeledAdvancedSelect = adapter<AdvancedSelectProps>(({ label, input, className }) => (
  <Label {...label} className={className}>
    <AdvancedSelect {...input} />
  </Label>
));

export default LabeledAdvancedSelect;

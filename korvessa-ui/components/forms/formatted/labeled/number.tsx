/*
 * Puts a number field in a form label, with className going to the label.
 */
import { NumberField } from "korvessa-ui/components/forms/fields/number/number";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import type { NumberInputProps } from "korvessa-ui/components/forms/inputs/number";

/**
 * The name and disabled come after the spread, so they win over those in input.
 */
export const LabeledNumber = adapter<NumberInputProps>(
  ({ label, input, name, disabled = false, className }) => (
    <Label {...label} className={className}>
      <NumberField {...input} name={name} disabled={disabled} />
    </Label>
  ),
);

/*
 * Puts a one-line text field in a form label, with the icon and children handed to a Beside after
 * it.
 */
import { Text } from "korvessa-ui/components/forms/fields/text/text";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Beside } from "korvessa-ui/components/forms/formatted/labeled/beside";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import type { InputProps } from "korvessa-ui/components/forms/inputs/input";

/**
 * The name and disabled follow the spread, so the adapter's values win over those in input.
 */
export const LabeledText = adapter<InputProps>(
  ({ label, input, name, disabled, className, icon, children }) => (
    <Label {...label} disabled={disabled} className={className}>
      <Text {...input} name={name} disabled={disabled} />
      <Beside icon={icon}>{children}</Beside>
    </Label>
  ),
);

/*
 * Puts a password field in a form label, followed by a Beside that gets the icon.
 */
import { Password } from "korvessa-ui/components/forms/fields/password/password";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Beside } from "korvessa-ui/components/forms/formatted/labeled/beside";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import type { InputProps } from "korvessa-ui/components/forms/inputs/input";

/**
 * The name stands after the spread, so it replaces one that input may carry.
 */
export const LabeledPassword = adapter<InputProps>(({ label, input, name, className, icon }) => (
  <Label {...label} className={className}>
    <Password {...input} name={name} />
    <Beside icon={icon} />
  </Label>
));

/*
 * Puts a text area in a form label, followed by a Beside that gets the icon and the children.
 */
import { TextArea } from "korvessa-ui/components/forms/fields/text-area/text-area";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Beside } from "korvessa-ui/components/forms/formatted/labeled/beside";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import type { TextAreaProps } from "korvessa-ui/components/forms/inputs/text-area";

/**
 * Both the label and the field are told of disabled, and the field's comes after the spread, so it
 * overrides input.
 */
export const LabeledTextArea = adapter<TextAreaProps>(
  ({ label, input, name, disabled, className, icon, children }) => (
    <Label {...label} disabled={disabled} className={className}>
      <TextArea {...input} name={name} disabled={disabled} />
      <Beside icon={icon}>{children}</Beside>
    </Label>
  ),
);

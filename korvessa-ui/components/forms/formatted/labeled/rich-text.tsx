/*
 * Puts a rich text field in a form label; className styles the label and compClassName the field.
 */
import RichText from "korvessa-ui/components/forms/fields/rich-text";
import type { RichTextFieldProps } from "korvessa-ui/components/forms/fields/rich-text/rich-text";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";

/**
 * A className in input replaces compClassName, while the name after the spread wins.
 */
export const LabeledRichText = adapter<RichTextFieldProps>(
  ({ label, input, name, className, compClassName }) => (
    <Label {...label} className={className}>
      <RichText className={compClassName} {...input} name={name} />
    </Label>
  ),
);

import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { TextEditor } from "korvessa-ui/components/shared/editors/text-editor/text-editor";
import type { TextEditorProps } from "korvessa-ui/components/shared/editors/text-editor/text-editor";

/** Plain text with pictures, stored as rich text. */
export const TextEditorLabeled = adapter<TextEditorProps>(
  ({ label, input, name, className, disabled, placeholder }) => (
    <Label {...label} className={className}>
      <TextEditor placeholder={placeholder} disabled={disabled} {...input} name={name} />
    </Label>
  ),
);

/*
 * Edits a yes-or-no attribute with the form kit's checkbox, through `labeledField`.
 */
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { labeledField } from "korvessa-ui/components/shared/attributes/fields/labeled";

export default labeledField(LabeledCheckbox);

/*
 * Edits a number attribute with the form kit's number control, through `labeledField`.
 */
import { LabeledNumber } from "korvessa-ui/components/forms/formatted/labeled/number";
import { labeledField } from "korvessa-ui/components/shared/attributes/fields/labeled";

export default labeledField(LabeledNumber);

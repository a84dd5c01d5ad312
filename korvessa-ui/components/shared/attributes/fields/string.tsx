/*
 * Edits a text attribute with the form kit's text control, through `labeledField`.
 */
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { labeledField } from "korvessa-ui/components/shared/attributes/fields/labeled";

export default labeledField(LabeledText);

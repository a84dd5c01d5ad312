/*
 * Edits a rating with the form kit's stars and makes an answer required by default. A caller's own
 * `validate` replaces that rule.
 */
import { Rating as LabeledRating } from "korvessa-ui/components/forms/formatted/labeled/rating";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import { labeledField } from "korvessa-ui/components/shared/attributes/fields/labeled";
import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";

/**
 * Made once, outside `Rating`: a new component type at each render would remount the field.
 */
const Stars = labeledField(LabeledRating);

/** Stars have to be given, unless the form sees it otherwise. */
export const Rating = ({ validate = requiredFieldValidation, ...rest }: AttributeFieldProps) => (
  <Stars {...rest} validate={validate} />
);

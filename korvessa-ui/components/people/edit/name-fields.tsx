import { Field } from "korvessa-ui/components/forms/field";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";

/** A member's name, in a form that keeps the profile under "profile". */
export const NameFields = () => (
  <>
    <Field
      name="profile.firstName"
      component={LabeledText}
      label="First name"
      validate={requiredFieldValidation}
      field={{ autoComplete: "given-name" }}
    />
    <Field
      name="profile.lastName"
      component={LabeledText}
      label="Last name"
      validate={requiredFieldValidation}
      field={{ autoComplete: "family-name" }}
    />
  </>
);

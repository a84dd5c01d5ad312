import { Field } from "korvessa-ui/components/forms/field";
import { LabeledPassword } from "korvessa-ui/components/forms/formatted/labeled/password";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";

const INPUT = { className: "input push block" } as const;

/** Whoever changes a password shows that they know the present one. Who was invited by a link has none. */
const PersonPassword = withElementQueries()(() => (
  <>
    <Field
      name="oldPassword"
      component={LabeledPassword}
      label="Current password:"
      helpText="Leave this empty if you have not chosen a password yet."
      className="inline"
      field={{ ...INPUT, autoComplete: "current-password" }}
    />
    <Field
      name="newPassword"
      component={LabeledPassword}
      label="New password:"
      className="inline"
      field={{ ...INPUT, autoComplete: "new-password" }}
    />
  </>
));

export default PersonPassword;

/*
 * Lets a member change their password, or mails them a link when the change is not allowed. The
 * submit handler refuses an empty new password, tries saveForm, and on NOT_ALLOWED_ERROR
 * dispatches sendResetPasswordLink for the user's address instead. Both ways end with a message
 * and an emptied form; any other error goes back to the form, which keeps what was typed.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { SaveButton } from "korvessa-ui/components/forms/save-button";
import { saveForm } from "korvessa-ui/components/people/edit/helpers";
import type { PersonFormValues } from "korvessa-ui/components/people/edit/helpers";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import type { PartProps } from "korvessa-ui/components/widgets/person-edit/part-props";
import PersonPassword from "korvessa-ui/components/widgets/person-edit/person-password";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { showDone } from "korvessa-ui/notifications/notices";
import changePasswordSchema from "korvessa-schema/components/accounts/change-password";
import { memberOf } from "korvessa-utilities/common/operation";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { buildSchemaValidator } from "korvessa-utilities/ui/forms/form";

type Props = Pick<PartProps, "user" | "saveValues" | "styleName"> & FormProps<PersonFormValues>;

/** Another password. It is never kept with what else was typed. */
export const PasswordForm = withReduxForm<PersonFormValues>({
  form: "personPasswordForm",
  validate: buildSchemaValidator(changePasswordSchema),
  disableWarnUnsavedForm: true,
})(({ user, saveValues, styleName, handleSubmit, initialize, submitting, pristine, ...form }: Props) => {
  const save = handleSubmit(async (values, dispatch) => {
    // Thrown before the try, so nothing is sent and the catch below never sees it. The key is the
    // name of the field to which the message belongs.
    if (!values.newPassword) throw { newPassword: "Please choose a new password" };
    const email = getEmailAddress(user);
    try {
      await saveForm(values, dispatch, { user, saveValues });
      showDone("Your password is changed.");
    } catch (error) {
      // The link needs both this very error and a known address. If either is missing, the error
      // goes on to the form and no mail is requested.
      if (memberOf(error, "error") !== NOT_ALLOWED_ERROR || !email) throw error;
      // Whoever has come by the link of a mail may not be the one to whom it was sent.
      await dispatch(appActions.getAction("communication", "sendResetPasswordLink")({ email }, {}));
      showDone(`We have sent a link to ${email}. Please choose your first password with it.`);
    }
    // Reached after a changed password and after a sent link, but not after a rethrown error. It
    // drops both typed passwords from the form's state and makes the form pristine again.
    initialize({});
  });
  return (
    <form {...styleName("form")} noValidate onSubmit={save} aria-busy={submitting}>
      <div {...styleName("group")}>
        <h2 {...styleName("groupTitle")}>Password</h2>
        <FormAlert submitFailed={form.submitFailed} error={form.error} />
        <PersonPassword />
        <SaveButton
          label="Change password"
          submitting={submitting}
          pristine={pristine}
          styleName={styleName}
          data-cy="save-password"
        />
      </div>
    </form>
  );
});

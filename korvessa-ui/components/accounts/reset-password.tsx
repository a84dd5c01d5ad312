/*
 * Lets somebody set a new password with the token from their mail, or shows a notice and a way
 * back to sign in when the token is not valid. The surrounding form supplies `handleSubmit`, which
 * receives `send`; that adds the token to the entered values and runs the reset action. Success
 * shows a message and then calls `onReturnTo`, while a failure shows its reason and leaves the
 * form in place.
 */
import type { ResetPassword } from "korvessa-schema/components/accounts/change-password";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import appActions from "korvessa-ui/actions/app-actions";
import { show } from "korvessa-ui/actions/flashes";
import { Field } from "korvessa-ui/components/forms/field";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_ALERT, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import { buildSubmit } from "korvessa-utilities/ui/forms/form";
import type { SyntheticEvent } from "korvessa-vendor/react";

export type NewPassword = DocumentOf<typeof ResetPassword>;

type FormState = Pick<
  FormProps<NewPassword>,
  "handleSubmit" | "submitting" | "pristine" | "submitFailed" | "error" | "errors"
>;

/**
 * The form state is partial because the component has defaults for the parts it reads itself.
 */
type Props = Partial<FormState> &
  Readonly<{
    /** The link from the mail still sets a password. */
    isValid?: boolean | undefined;
    email?: string | undefined;
    token: string;
    signinUrl: string;
    onReturnTo: () => void;
    /**
     * Not read by name here: it goes on to `FormAlert` with the rest of the state, such as `error`
     * and `submitFailed`.
     */
    successMessage?: string | undefined;
  }>;

/**
 * "new-password" asks password managers to offer a fresh password instead of filling in the saved
 * one.
 */
const PASSWORD = { type: "password", className: "input block", autoComplete: "new-password" };

/**
 * Keeps the browser from submitting the form itself, which would load the page anew.
 */
const stay = (event?: SyntheticEvent): void => event?.preventDefault();

const InvalidToken = ({ signinUrl }: Pick<Props, "signinUrl">) => (
  <>
    <h1 className="sign-in-title">Invalid reset token</h1>
    <form className="sign-in-form" noValidate onSubmit={stay}>
      <p className="t-align-left l-pb-5">
        Sorry you have an invalid/expired token. Password reset tokens expire after 24 hours.
      </p>
      <AppLink to={signinUrl} className="sign-in-button m-small m-outline l-w100">
        Return to sign in
      </AppLink>
    </form>
  </>
);

/** Where somebody who has followed the link from their mail chooses another password. */
export default function ResetPasswordForm({
  isValid = false,
  email,
  token,
  signinUrl,
  onReturnTo,
  handleSubmit = () => stay,
  submitting = false,
  pristine = false,
  ...state
}: Props) {
  // `isValid` defaults to false, so a caller that leaves it out gets the notice and not a form.
  if (!isValid) return <InvalidToken signinUrl={signinUrl} />;

  // The token is spread last, so a form value of the same name cannot replace it.
  const send = (values: NewPassword, dispatch: AppDispatch): Promise<unknown> =>
    buildSubmit(appActions.getAction("user", "resetPassword"), {
      onSuccess: () => {
        dispatch(show("New password set successfully", FLASH_SUCCESS));
        onReturnTo();
      },
      onError: ({ _error }) =>
        dispatch(show(`There has been an error resetting your password: ${_error}`, FLASH_ALERT)),
    })({ ...values, token }, dispatch);

  return (
    <>
      <h1 className="sign-in-title">
        Change password for <br />
        {email}
      </h1>
      <form className="sign-in-form" noValidate onSubmit={handleSubmit(send)}>
        <FormAlert {...state} />
        <Field name="password" component={LabeledText} label="Password" field={PASSWORD} />
        <Field name="confirmPassword" component={LabeledText} label="Confirm Password" field={PASSWORD} />
        <Button
          isAppButton
          className="sign-in-button m-small l-w100 l-mt-0"
          label="Change password"
          loading={submitting}
          disabled={submitting || pristine}
          data-cy="change-password-button"
        />
      </form>
    </>
  );
}

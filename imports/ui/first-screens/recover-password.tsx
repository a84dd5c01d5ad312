/*
 * Handles both halves of a forgotten password on one page. Without a token in the address,
 * AskForLink takes an e-mail address and dispatches the action that sends the link. With a token,
 * ChoosePassword has the server check it first and then shows the form for the new password,
 * together with the result of that check. Both forms are validated against their schemas before
 * they are sent.
 */
import { Problem, Waiting } from "imports/ui/first-screens/message";
import { ResetPassword } from "korvessa-schema/components/accounts/change-password";
import forgotPasswordSchema from "korvessa-schema/components/accounts/forgot-password";
import type { DocumentOf } from "korvessa-schema/schema";
import { appActions } from "korvessa-ui/actions/app-actions";
import ResetPasswordForm from "korvessa-ui/components/accounts/reset-password";
import type { NewPassword } from "korvessa-ui/components/accounts/reset-password";
import { Field } from "korvessa-ui/components/forms/field";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME } from "korvessa-utilities/constants/auth";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { buildSchemaValidator, buildSubmit } from "korvessa-utilities/ui/forms/form";
import { useEffect } from "korvessa-vendor/react";

/**
 * Both forms spread these settings and so share one form name. That works because RecoverPassword
 * shows just one of them at a time; side by side they would share their state.
 */
const form = { form: "forgotPasswordForm", disableWarnUnsavedForm: true };

/**
 * Adds the form state and the validation to a ready-made form; ChoosePassword supplies the
 * remaining props.
 */
const NewPasswordForm = withReduxForm<NewPassword>({
  ...form,
  validate: buildSchemaValidator(ResetPassword),
})(ResetPasswordForm);

/** The link may have been used, or be older than a day. */
function ChoosePassword({ token }: Readonly<{ token: string }>) {
  // The hook holds the state of the call: error and data decide below which of the three views
  // appears.
  const { call, data, error } = useMethod("users/resetPassword#validateToken");
  const appRouter = useAppRouter();
  // Serves as effect and as click handler. The rejection is swallowed because the error from the
  // hook already drives the view, and void keeps the promise from being returned to the effect,
  // which may return only a cleanup function.
  const ask = () => void call({ token }).catch(() => undefined);
  // Lists call and token but not ask: ask is a new function in each render, and with it the check
  // would be sent again after each render.
  useEffect(ask, [call, token]);
  // Means that the check itself failed, not that the link is bad; a bad link arrives as data and
  // is left to the form below.
  if (error)
    return (
      <Problem>
        Your link could not be checked. <button onClick={ask}>Try again</button>
      </Problem>
    );
  if (!data) return <Waiting />;
  // Only an exact true counts as valid, so an answer without isValid, or with some other value
  // there, is treated as an invalid link.
  return (
    <NewPasswordForm
      isValid={memberOf(data, "isValid") === true}
      email={textOf(data, "email")}
      token={token}
      signinUrl={getUrl("LOGIN")}
      onReturnTo={() => appRouter?.push(getUrl("LOGIN"))}
    />
  );
}

/**
 * Derived from the schema, so the form's values and its validation cannot drift apart.
 */
type Address = DocumentOf<typeof forgotPasswordSchema>;

/**
 * The action is looked up when the form is submitted, not when the module loads. The success
 * message is worded so that it does not tell whether the address has an account. While the form is
 * being sent the button is disabled, which prevents a second request.
 */
const AskForLink = withReduxForm<Address>({ ...form, validate: buildSchemaValidator(forgotPasswordSchema) })(
  ({ handleSubmit, submitting, submitSucceeded, submitFailed, error }: FormProps<Address>) => (
    <>
      <h1>Forgot your password?</h1>
      <form
        noValidate
        onSubmit={handleSubmit((values, dispatch) =>
          buildSubmit(appActions.getAction("communication", "sendResetPasswordLink"))(values, dispatch),
        )}
      >
        <FormAlert
          successMessage={submitSucceeded && "If this address has an account, a link is on its way to it."}
          {...{ submitFailed, error }}
        />
        <Field
          name="email"
          component={LabeledText}
          label="E-mail"
          helpText="We send you a link with which you choose another password."
          field={{ type: "email", autoComplete: "username" }}
        />
        <Button
          isAppButton
          className="main"
          label="Send me the link"
          disabled={submitting}
          loading={submitting}
        />
      </form>
    </>
  ),
);

/** For those who cannot sign in: asks for a link, and is where the link leads. */
export default function RecoverPassword() {
  // Without a router, or with a parameter that is missing or not a single string, the page asks
  // for an address instead.
  const token = useAppRouter()?.getQueryParam(RESET_PASSWORD_TOKEN_QUERY_PARAM_NAME);
  return (
    <section className="narrow">
      {typeof token === "string" ? <ChoosePassword token={token} /> : <AskForLink />}
    </section>
  );
}

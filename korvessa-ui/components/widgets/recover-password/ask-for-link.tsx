/*
 * Asks for an e-mail address and has a reset link sent to it. The form state comes in as props:
 * handleSubmit hands the values and dispatch to send, which runs the app action, and the outcome
 * returns as submitting, submitSucceeded, submitFailed and error. While a submission runs, the
 * button is disabled.
 */
import type forgotPasswordSchema from "korvessa-schema/components/accounts/forgot-password";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import appActions from "korvessa-ui/actions/app-actions";
import { Field } from "korvessa-ui/components/forms/field";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { buildSubmit } from "korvessa-utilities/ui/forms/form";

/**
 * Derived from the schema, so a field added there shows up in the type of the submitted values.
 */
export type Address = DocumentOf<typeof forgotPasswordSchema>;

type Props = Pick<
  FormProps<Address>,
  "handleSubmit" | "submitting" | "submitSucceeded" | "submitFailed" | "error"
> &
  Readonly<{ loginPageRoute?: string | undefined }>;

/**
 * Worded with "if", because a successful submission does not tell whether the address belongs to a
 * member.
 */
const SENT =
  "If you are registered for this event with this address, a link is on its way to it. It works for 24 hours.";

/** Whoever knows the account from elsewhere gets no link before they take part here too. */
const FROM_ELSEWHERE = "If you were only at another event so far, please sign up for this one first.";

/**
 * Kept outside the component since it needs nothing from the props: the values and dispatch both
 * arrive as arguments.
 */
const send = (values: Address, dispatch: AppDispatch): Promise<unknown> =>
  buildSubmit(appActions.getAction("communication", "sendResetPasswordLink"))(values, dispatch);

/** For those who cannot sign in. */
export const AskForLink = ({
  handleSubmit,
  submitting,
  submitSucceeded,
  loginPageRoute,
  ...state
}: Props) => {
  // Without a community in the context, only the first sentence is shown.
  const sent = useCommunity()?.isSignUpEnabled ? `${SENT} ${FROM_ELSEWHERE}` : SENT;
  return (
    <>
      <h1 className="sign-in-title">Forgot your password?</h1>
      <form className="sign-in-form" noValidate onSubmit={handleSubmit(send)} aria-busy={submitting}>
        <FormAlert {...state} successMessage={submitSucceeded && sent} />
        <Field
          name="email"
          component={LabeledText}
          label="E-mail"
          helpText="We send you a link with which you choose another password."
          field={{ type: "email", autoComplete: "username" }}
        />
        <Button
          isAppButton
          className="sign-in-button l-w100"
          label="Send me the link"
          disabled={submitting}
          loading={submitting}
        />
        {loginPageRoute && (
          <p className="sign-in-forgotten">
            <AppLink to={loginPageRoute}>Return to sign in</AppLink>
          </p>
        )}
      </form>
    </>
  );
};

/*
 * Draws one form that serves both signing in and signing up. The field lists are built once at
 * module level, and the component picks between them from two flags, then adds the access code
 * where it applies. It keeps no state: the mode, the progress and the error come in as props, and
 * submitting or switching the mode is handed back through callbacks.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { Community } from "korvessa-ui/contexts/community";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import type { ComponentProps, SyntheticEvent } from "korvessa-vendor/react";

export type LoginFormProps = Partial<
  Pick<FormProps, "initialize" | "submitting" | "submitFailed" | "errors" | "error">
> &
  Readonly<{
    community: Community;
    /** Newcomers may make an account by themselves. */
    isSignUpEnabled?: boolean;
    /**
     * Counts only while the form for newcomers is shown; when signing in, isJoining decides about
     * the access code instead.
     */
    isSignUpWithAccessCodeRequired?: boolean;
    /** Shows the form for newcomers. */
    isSignUp?: boolean;
    toggleIsSignUp?: () => void;
    /** Somebody with an account becomes a member by the access code. */
    isJoining?: boolean;
    submit: (event?: SyntheticEvent<HTMLElement>) => void;
  }>;

type InputProps = ComponentProps<typeof LabeledText>["field"];

/**
 * The name serves as the form's field name and as the React key, which the lists below need
 * because they are rendered as arrays.
 */
const line = (name: string, label: string, field: InputProps, helpText?: string) => (
  <Field key={name} name={name} component={LabeledText} label={label} field={field} helpText={helpText} />
);

/**
 * Shared by both lists. Its key is the same in each, so React keeps this input in place when the
 * mode is switched.
 */
const email = line("email", "E-mail", { type: "email", autoComplete: "username" });

/**
 * The autoComplete values differ from those for newcomers: a password manager fills in a stored
 * password here, and may offer a new one there.
 */
const SIGN_IN = [email, line("password", "Password", { type: "password", autoComplete: "current-password" })];

const SIGN_UP = [
  line("firstName", "First name", { autoComplete: "given-name" }),
  line("lastName", "Last name", { autoComplete: "family-name" }),
  email,
  line("password", "Password", { type: "password", autoComplete: "new-password" }, "At least 6 characters"),
];

const accessCode = line(
  "signUpAccessCode",
  "Access code",
  { autoComplete: "off" },
  "The organisers have sent it to you",
);

/** Where members sign in, and newcomers sign up. */
export function LoginForm({
  community,
  isSignUpEnabled = false,
  isSignUpWithAccessCodeRequired = false,
  isSignUp = false,
  isJoining = false,
  toggleIsSignUp,
  submit,
  submitting = false,
  submitFailed,
  error,
}: LoginFormProps) {
  // Both flags are needed. With isSignUp true but isSignUpEnabled false, the sign-in fields stay
  // and a paragraph about invitations is added above them.
  const isNew = isSignUp && isSignUpEnabled;
  // Serves as heading and button label alike, so the two cannot differ; the link at the bottom
  // names the opposite action.
  const action = isNew ? (
    <FormattedMessage id="sign.up" defaultMessage="Sign up" />
  ) : (
    <FormattedMessage id="sign.in" defaultMessage="Sign in" />
  );
  // The access code follows the mode: with isNew false and isJoining true, the form has e-mail,
  // password and access code. While submitting, the button is disabled so that a second press does
  // not send the form again.
  return (
    <>
      <h1 className="sign-in-title">{action}</h1>
      <form className="sign-in-form" noValidate onSubmit={submit} aria-busy={submitting}>
        <FormAlert submitFailed={submitFailed} error={error} />
        {isSignUp && !isSignUpEnabled && (
          <p>
            {community.name} invites its members itself. If you have no invitation yet, ask the organisers for
            one.
          </p>
        )}
        {!isSignUpEnabled && community.signInRequiredMessage && <p>{community.signInRequiredMessage}</p>}
        {isNew ? SIGN_UP : SIGN_IN}
        {(isNew ? isSignUpWithAccessCodeRequired : isJoining) && accessCode}
        <Button
          isAppButton
          className="sign-in-button l-w100"
          label={action}
          loading={submitting}
          disabled={submitting}
          data-cy={isNew ? "sign-up-button" : "sign-in-button"}
        />
        {!isNew && (
          <p className="sign-in-forgotten">
            <AppLink to={getUrl("RECOVER_PASSWORD")}>
              <FormattedMessage id="forgot.your.password" defaultMessage="Forgot Your Password?" />
            </AppLink>
          </p>
        )}
      </form>
      {isSignUpEnabled && (
        <p className="sign-in-callout">
          {isNew ? "You have an account?" : "New here?"}{" "}
          <AppLink onClick={toggleIsSignUp} data-cy="toggle-sign-up">
            {isNew ? (
              <FormattedMessage id="sign.in" defaultMessage="Sign in" />
            ) : (
              <FormattedMessage id="sign.up" defaultMessage="Sign up" />
            )}
          </AppLink>
        </p>
      )}
    </>
  );
}

/*
 * Creates an account where the event allows it, and otherwise tells the visitor to ask for an
 * invitation. The form hands its values to signUp of the session, and explain turns a rejection
 * into a message. Somebody who has an account already finds a link to the sign-in below the form,
 * and also in the message when his address is taken.
 */
import { Field } from "imports/ui/first-screens/field";
import { Form } from "imports/ui/first-screens/form";
import { Nothing } from "imports/ui/first-screens/message";
import { useSession } from "imports/ui/first-screens/use-session";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { getUrl } from "korvessa-utilities/constants/system-pages";

/**
 * Feeds both the check of the field and its hint, so the two cannot contradict each other.
 */
const SHORTEST_PASSWORD = 6;

const signInLink = (text: string) => <AppLink to={getUrl("LOGIN")}>{text}</AppLink>;

/**
 * Recognises a taken address by the exact text of the reason. If that text changes, or comes
 * wrapped in an error object, the general message appears instead.
 */
const explain = (reason: unknown) =>
  reason === "User already exists" ? (
    <>There is an account with this e-mail address already. {signInLink("Sign in with it.")}</>
  ) : (
    "Your account was not created. Check what you have typed, above all the access code, and try again."
  );

/** For those who are new. */
export default function SignUp() {
  const { signUp, isSignUpEnabled } = useSession();
  // Decided before the form is built, so that nobody fills it in for nothing.
  if (!isSignUpEnabled)
    return (
      <Nothing>
        <h1>Sign up</h1>
        <p>The organisers of this event invite its members themselves. Ask them for an invitation.</p>
      </Nothing>
    );
  // Address and password are named and default to an empty string, while the other entries are
  // passed on under their field names: firstName, lastName and signUpAccessCode. A field added to
  // the form therefore reaches signUp without a change to onSubmit. The access code is folded away
  // and not required, and the password is the only field without a draft.
  return (
    <section className="narrow">
      <h1>Sign up</h1>
      <Form
        submitText="Sign up"
        explain={explain}
        onSubmit={({ email = "", password = "", ...names }) => signUp({ email, password, ...names })}
      >
        <Field
          label="First name"
          name="firstName"
          draft="first name"
          autoComplete="given-name"
          maxLength={100}
          required
        />
        <Field
          label="Last name"
          name="lastName"
          draft="last name"
          autoComplete="family-name"
          maxLength={100}
          required
        />
        <Field label="E-mail" name="email" type="email" draft="email" autoComplete="username" required />
        <Field
          label="Password"
          name="password"
          type="password"
          autoComplete="new-password"
          minLength={SHORTEST_PASSWORD}
          hint={`At least ${SHORTEST_PASSWORD} characters`}
          required
        />
        <details>
          <summary>I have an access code</summary>
          <Field label="Access code" name="signUpAccessCode" draft="access code" autoComplete="off" />
        </details>
      </Form>
      <p>Do you have an account? {signInLink("Sign in")}</p>
    </section>
  );
}

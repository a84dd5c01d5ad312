/*
 * Signs in members who have an account. If the event uses an outside service, only the way there
 * is offered; otherwise a form passes address and password to signIn of the session. Below the
 * form are links to recover the password and, where it is allowed, to sign up.
 */
import { Field } from "imports/ui/first-screens/field";
import { Form, type Values } from "imports/ui/first-screens/form";
import { hasOutsideSignIn, OutsideSignIn } from "imports/ui/first-screens/outside-sign-in";
import { useSession } from "imports/ui/first-screens/use-session";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { getUrl } from "korvessa-utilities/constants/system-pages";

/**
 * Does not look at the error, so each failure gets the same words, and they do not tell which of
 * the two entries was wrong.
 */
const explain = () => "The e-mail address or the password is not right. Check both and try again.";

/** For those who have an account. */
export default function SignIn() {
  const { signIn, isSignUpEnabled } = useSession();
  const community = useCommunity();
  // Also narrows the type, as OutsideSignIn needs a community. While none is there, the password
  // form is shown.
  if (hasOutsideSignIn(community))
    return (
      <section className="narrow">
        <h1>Sign in</h1>
        <OutsideSignIn community={community} />
      </section>
    );
  // Only the address names a draft; the password is given none.
  return (
    <section className="narrow">
      <h1>Sign in</h1>
      <Form
        submitText="Sign in"
        onSubmit={({ email = "", password = "" }: Values) => signIn({ email, password })}
        explain={explain}
      >
        <Field label="E-mail" name="email" type="email" draft="email" autoComplete="username" required />
        <Field label="Password" name="password" type="password" autoComplete="current-password" required />
      </Form>
      <p>
        <AppLink to={getUrl("RECOVER_PASSWORD")}>Forgot your password?</AppLink>
      </p>
      {isSignUpEnabled && (
        <p>
          New here? <AppLink to={getUrl("SIGN_UP")}>Sign up</AppLink>
        </p>
      )}
    </section>
  );
}

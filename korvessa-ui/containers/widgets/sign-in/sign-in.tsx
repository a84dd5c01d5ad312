/*
 * Puts together the form by which a visitor signs in, signs up, joins an event with an access
 * code, or signs out. The values live in a redux form that starts from a kept draft and the type
 * of the page. `withSession` sends them through `openSession`, and signs out through
 * `closeSession`, while the view gets the resulting flags and handlers. A stranger's failed
 * sign-in marks the address in `joinsAs`, which turns the next sending into joining.
 */
import newAccountSchema from "korvessa-schema/components/sign-up/new";
import { SignUpSchema } from "korvessa-schema/components/sign-up/sign-up";
import { change as changeSchema } from "korvessa-platform/schema/schema";
import { show } from "korvessa-ui/actions/flashes";
import { SignInWidget } from "korvessa-ui/components/widgets/sign-in/sign-in";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { forgetDraft, KeepDraft, readDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { closeSession, openSession } from "korvessa-ui/containers/widgets/sign-in/session";
import type { SessionValues } from "korvessa-ui/containers/widgets/sign-in/session";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { Community } from "korvessa-ui/contexts/community";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberOf } from "korvessa-utilities/common/operation";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { buildSchemaValidator } from "korvessa-utilities/ui/forms/form";
import { useContext, useEffect, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Reading, keeping and forgetting the draft must use the same name.
 */
const DRAFT = "session";

/**
 * Checks these four fields alone. Whether an access code is right turns out after sending, when a
 * refusal comes back as an error of that field.
 */
const checkNewcomer = buildSchemaValidator(SignUpSchema.pick("email", "password", "firstName", "lastName"));
// Old passwords may be shorter than new ones have to be, and old addresses longer.
const checkMember = buildSchemaValidator(
  changeSchema(newAccountSchema.pick("email", "password"), {
    email: { max: Infinity },
    password: { min: 1 },
  }),
);

type Needed = Readonly<{
  community: Community;
  isLoggedIn: boolean;
  appRouter: { push: (path: string) => unknown };
}> &
  FormProps<SessionValues>;

const STILL_IN = "You are still signed in: the server has not answered.";

const OFFLINE = "This needs a connection. What you have typed stays here: send it when you are online again.";

/** Signs in, up and out. The action leads back to where the visitor came from. */
const withSession = adds("withSession", (props: Needed) => {
  const { community, isLoggedIn, appRouter, handleSubmit, change, dispatch } = props;
  const { submitting, submitSucceeded } = props;
  const isConnected = useContext(OfflineContext);
  // The controller of a sign-out under way, undefined when there is none. It serves both as the
  // `loggingOut` flag and as the means to break off.
  const [leaving, setLeaving] = useState<AbortController>();
  const isSignUp = useFormValue("isSignUp") === true;
  const isSignUpEnabled = Boolean(community.isSignUpEnabled);
  const [email, joinsAs] = [useFormValue("email"), useFormValue("joinsAs")];
  // Typing another address ends the joining without clearing `joinsAs`, and typing the first one
  // again resumes it. The test for undefined matters in an empty form, where both values are
  // missing and would be equal.
  const isJoining = !isSignUp && joinsAs !== undefined && joinsAs === email;

  const { call: askForTerms, data: terms } = useMethod("users.signUpTerms");
  // The terms are asked for when the form turns to signing up, not while somebody signs in or is
  // in already.
  const asks = isSignUp && isSignUpEnabled && !isLoggedIn;
  useEffect(() => {
    // Without an answer the form shows no line for the code; if one is needed, the server says so.
    if (asks) askForTerms().catch(() => undefined);
  }, [asks, askForTerms]);

  // What is thrown here becomes the form's error, under the field's name or `_error`. The draft is
  // forgotten after `openSession` has returned, so a refused or offline attempt keeps it. If
  // nobody is signed in although nothing failed, the form turns to signing in.
  const send = async (values: SessionValues): Promise<void> => {
    if (!isConnected) throw { _error: OFFLINE };
    // Called for a stranger. Where the event allows no sign-up, `joinsAs` stays unset and no code
    // is asked for.
    const askForCode = () => isSignUpEnabled && change("joinsAs", values.email);
    const isIn = await openSession({ ...values, isSignUp }, community, dispatch, askForCode);
    forgetDraft(DRAFT);
    if (!isIn) change("isSignUp", false);
  };
  // The signal lets `onCancel` end the waiting. A failure is reported only if it was not aborted,
  // since the visitor who cancelled needs no message; in either case the flag is cleared at the
  // end.
  const logout = (): void => {
    const begun = new AbortController();
    setLeaving(begun);
    closeSession(community, dispatch, begun.signal)
      .catch(() => begun.signal.aborted || dispatch(show(STILL_IN, FLASH_ALERT)))
      .finally(() => setLeaving(undefined));
  };
  return {
    submit: handleSubmit(send),
    // The form stays until the next page is there.
    isLoggedIn: isLoggedIn && !submitting && !submitSucceeded,
    isSignUp,
    isSignUpEnabled,
    isSignUpWithAccessCodeRequired: memberOf(terms, "isAccessCodeRequired") === true,
    isJoining,
    toggleIsSignUp: () => change("isSignUp", !isSignUp),
    logout,
    loggingOut: leaving !== undefined,
    onCancel: () => {
      leaving?.abort();
      appRouter.push("/");
    },
  };
});

const withForm = withReduxForm<SessionValues>({
  form: "sessionForm",
  disableWarnUnsavedForm: true,
  // Joining counts as signing in here, so an old, short password passes then too.
  validate: (values) => (memberOf(values, "isSignUp") === true ? checkNewcomer : checkMember)(values),
});

const withFirstValues = adds("withFirstValues", ({ page }: Pick<WidgetPlace, "page">) => {
  // The initial state is computed once, so later drawings neither read the draft again nor hand
  // the form new first values. `isSignUp` follows the spread: the type of the page decides,
  // whatever the draft holds.
  const [initialValues] = useState(() => ({
    ...readDraft(DRAFT),
    isSignUp: page?.systemPageType === TYPES.SIGN_UP,
  }));
  return { initialValues };
});

/**
 * The order matters: the first values must be there before the form is made, and `withSession`
 * needs the form around it for `handleSubmit`, `change` and the field values. The password is kept
 * out of the draft.
 */
const Form = compose(
  currentPersonAware(),
  withAppRouter(),
  withFirstValues,
  withForm,
  withSession,
)((props: ComponentProps<typeof SignInWidget>) => (
  <>
    <KeepDraft name={DRAFT} except={["password", "isSignUp", "joinsAs"]} />
    <SignInWidget {...props} />
  </>
));

export default widget("SignIn")(Form);

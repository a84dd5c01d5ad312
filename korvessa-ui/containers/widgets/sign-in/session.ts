import { userId } from "korvessa-platform/accounts/current-user";
import { LOGIN_FAILED } from "korvessa-platform/errors";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import appActions from "korvessa-ui/actions/app-actions";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

/** What the form for signing in and up holds. */
export type SessionValues = Readonly<{
  isSignUp?: boolean;
  email: string;
  password: string;
  firstName?: string;
  lastName?: string;
  signUpAccessCode?: string;
  /** Who has signed in with this address is no member yet, and becomes one by the access code. */
  joinsAs?: string;
}>;

/** Why somebody is not signed in whose password was right. */
export const NOT_A_MEMBER = "not-a-member";

const explainStranger = ({ isSignUpEnabled, name }: Community): string =>
  isSignUpEnabled
    ? `This address is no member of ${name} yet. Join with the access code that the organisers have sent you.`
    : "You are not registered for this event with this address. If you have registered with another one, sign in with that. Otherwise please ask the organisers.";

const NOT_SIGNED_IN = "The e-mail address or the password is not right. Check both and try again.";
const NOT_SIGNED_UP = "Your account was not created. Check what you have typed, and try again.";
const TOO_MANY =
  "Your account was not created: too many are trying to sign up at your network. Please use another one, such as your phone's own, or try again later.";
const WRONG_CODE = "This is not the event's access code";
const KNOWN = "There is an account with this e-mail address already. Sign in with it.";

/** What the form says when nobody could sign in or up. An error comes as such, or as its code alone. */
function explain(error: unknown, { isSignUp = false }: SessionValues, community: Community): object {
  const code = textOf(error, "error") ?? error;
  if (code === NOT_A_MEMBER) return { _error: explainStranger(community) };
  const reason = code === LOGIN_FAILED ? undefined : textOf(error, "reason");
  if (!isSignUp) return { _error: reason ?? NOT_SIGNED_IN };
  if (code === NOT_ALLOWED_ERROR) return { signUpAccessCode: WRONG_CODE };
  if (code === "too-many-requests") return { _error: TOO_MANY };
  return { _error: code === "User already exists" ? KNOWN : (reason ?? NOT_SIGNED_UP) };
}

/** Signs somebody in, and up before that where the form says so. Answers whether they are in now. */
export async function openSession(
  values: SessionValues,
  community: Community,
  dispatch: AppDispatch,
  onStranger: () => void,
): Promise<boolean> {
  const { _id: communityId, accountId } = community;
  const isJoining = !values.isSignUp && values.joinsAs === values.email;
  try {
    const create = appActions.getAction("session", "sessionCreate");
    await dispatch(create({ ...values, isJoining, communityId, accountId }, {}));
  } catch (error) {
    if (textOf(error, "error") === NOT_A_MEMBER) onStranger();
    const isOfCode = isJoining && textOf(error, "error") !== LOGIN_FAILED;
    throw explain(error, isOfCode ? { ...values, isSignUp: true } : values, community);
  }
  // Who has an account from another event of the account signs in with its password.
  return nonreactive(userId) !== null;
}

export const closeSession = (
  community: Community,
  dispatch: AppDispatch,
  signal: AbortSignal,
): Promise<void> => dispatch(appActions.getAction("session", "sessionDelete")(community, {}, signal));

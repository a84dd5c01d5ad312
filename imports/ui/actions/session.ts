import type Community from "korvessa-collections/models/communities/community";
import { getSecureData, init } from "imports/ui/actions/auth";
import { type Callbacks, codeOf, reasonOf } from "imports/ui/actions/util/callbacks";
import { mustRegister } from "imports/ui/page/with-registration-redirect";
import { loginWithPassword, logout } from "korvessa-platform/accounts/client";
import { findCollection } from "korvessa-platform/collection/registry";
import { autorun } from "korvessa-platform/reactivity/computation";
import { SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { close, show } from "korvessa-ui/actions/flashes";
import { clearReturnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { NOT_A_MEMBER } from "korvessa-ui/containers/widgets/sign-in/session";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch, AppThunk } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_INFO, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import generateUserName from "korvessa-utilities/lib/accounts/generate-user-name";
import { call } from "korvessa-utilities/lib/ddp/call";

type Credentials = Readonly<{
  email: string;
  password: string;
  communityId: string;
  accountId: string;
  isSignUp?: boolean | undefined;
  /** Somebody who has an account already becomes a member too, by the event's access code. */
  isJoining?: boolean | undefined;
}>;

const USER_EXISTS = "User already exists";

/** What was wrong with somebody's last try to sign up. */
const LAST_TRY = "sign-up";

const SIGNING_UP = "still signing up";

/** In milliseconds. Then somebody is asked to wait: where others guess access codes a new page has to wait anew. */
const LONG_SIGN_UP = 3000;
const LONGEST_SIGN_UP = 60_000;

const KNOWN_IN_ACCOUNT =
  'An account with that email address already exists. Please use your email address and password to log in. If you are uncertain of your password, please select "Forgot Your Password" to retrieve it.';

type Outcome = Readonly<{ resolve: () => void; reject: (reason: unknown) => void }>;

/** Makes a new member. `goOn` follows when they can sign in with the password that they have chosen. */
function signUp(
  values: Credentials,
  { onSuccess, onError }: Callbacks,
  { resolve, reject }: Outcome,
  dispatch: AppDispatch,
  goOn: () => void,
): void {
  const fail = (reason: string | undefined, message: string | undefined): void => {
    onError?.(reason);
    reject(reason);
    dispatch(show(message, FLASH_WARNING, LAST_TRY));
  };
  const askToWait = (): void => {
    const text = "This takes longer than usual: it may be half a minute. Please stay on this page.";
    dispatch(show(text, FLASH_INFO, SIGNING_UP, false, LONGEST_SIGN_UP));
  };
  const timer = setTimeout(askToWait, LONG_SIGN_UP);
  const answer = (error: unknown, result: unknown): void => {
    clearTimeout(timer);
    dispatch(close(SIGNING_UP));
    // The message repeats the code behind its reason.
    if (error !== undefined) return fail(codeOf(error), reasonOf(error) ?? textOf(error, "message"));
    if (memberOf(result, "isNewUser") || values.isJoining) return goOn();
    if (!memberOf(result, "isNewProfile")) {
      // The form says it, and leads to the way in. A notice would lie over that.
      onError?.(USER_EXISTS);
      return reject(USER_EXISTS);
    }
    onSuccess?.();
    resolve();
    dispatch(show(KNOWN_IN_ACCOUNT, FLASH_WARNING));
  };
  dispatch(close(LAST_TRY));
  call("users.signUp", values, answer, undefined, { queueIfOffline: false });
}

const NO_MEMBER = "no member";

/**
 * Who is known in the account gets a profile in an event that anybody may join. Resolves only when they are no member, and
 * don't become one by signing in.
 */
const untilRefused = (
  communityId: string,
  { onError }: Callbacks,
  { reject }: Outcome,
  dispatch: AppDispatch,
): Promise<typeof NO_MEMBER> =>
  new Promise((resolve) => {
    if (!findCollection(COLLECTIONS_NAMES.COMMUNITIES)?.findOne(communityId)) return;
    call("users.checkOrCreateProfile", {}, (error, result) => {
      if (result === false) resolve(NO_MEMBER);
      if (error === undefined) return;
      const code = codeOf(error);
      onError?.(code);
      reject(code);
      dispatch(show(whyFailed(error), FLASH_WARNING));
    });
  });

type Member = ReturnType<typeof getSecureData>["profile"];

const LONGEST_WAIT = 3000;

/**
 * How somebody takes part who has just signed in: that arrives a moment later. Nothing when it stays away, as for a
 * newcomer whose profile is still being made.
 */
function untilKnown(communityId: string): Promise<Member> {
  // Without the community's documents nobody has asked for those of its members.
  if (!findCollection(COLLECTIONS_NAMES.COMMUNITIES)?.findOne(communityId)) return Promise.resolve(undefined);
  return new Promise((resolve) => {
    const timer = setTimeout(() => {
      waiting.stop();
      resolve(undefined);
    }, LONGEST_WAIT);
    const waiting = autorun((computation) => {
      const { profile } = getSecureData();
      if (!profile?.membership) return;
      clearTimeout(timer);
      computation.stop();
      resolve(profile);
    });
  });
}

/** Signs somebody in, and up before that when the form says so. Who was on their way to a page gets there. */
const sessionCreate =
  (values: Credentials, callbacks: Callbacks): AppThunk<Promise<void>> =>
  (dispatch, getState) =>
    new Promise((resolve, reject) => {
      const { email, password, communityId, accountId, isSignUp, isJoining } = values;
      const { onSuccess, onError } = callbacks;
      const outcome = { resolve, reject };
      const fail = (error: unknown): void => {
        onError?.(error);
        reject(error);
      };
      const succeed = async (): Promise<void> => {
        const refused = untilRefused(communityId, callbacks, outcome, dispatch);
        const member = await Promise.race([untilKnown(communityId), refused]);
        if (member === NO_MEMBER) {
          // Nobody has use for an event in which they are nobody.
          await logout();
          dispatch(init());
          return fail({ error: NOT_A_MEMBER });
        }
        dispatch(init());
        // Who is still to register is on their way there, and comes back from it.
        if (!mustRegister(member?.membership)) {
          dispatch(push(getState().returnTo.get("returnTo") ?? "/"));
          dispatch(clearReturnTo());
        }
        onSuccess?.();
        resolve();
      };
      const signIn = (): void =>
        void loginWithPassword({ username: generateUserName(email, accountId) }, password, {
          communityId,
        }).then(() => void succeed(), fail);
      if (isSignUp || isJoining) signUp(values, callbacks, outcome, dispatch, signIn);
      else signIn();
    });

/** Where the community has its own sign-out, at an outside provider. */
function findSignOutUrl(community: Community | undefined): string | undefined {
  const strategy = SSO_STRATEGIES[community?.ssoStrategy ?? ""];
  return community?.isSingleSignOnEnabled() && strategy?.isOAuth ? community.signOutUrl : undefined;
}

/** The server takes more than so many calls in seconds, not at once. */
const SENT_AT_ONCE = 200;

const SENT_FIRST = "sent before the sign-out";

/** In milliseconds. Until then it is said why signing out takes a while. */
const LONGEST_SIGN_OUT = 5 * 60_000;

/** What was done without a connection goes first. */
async function leave(signal: AbortSignal | undefined, dispatch: AppDispatch): Promise<void> {
  if (globalThis.methodsStore) {
    const { sendQueuedCalls } = await import("korvessa-utilities/lib/offline/database/queued-calls");
    if ((await sendQueuedCalls()) > SENT_AT_ONCE)
      dispatch(
        show(
          "What you did offline is being saved first. This may take a minute.",
          FLASH_INFO,
          SENT_FIRST,
          false,
          LONGEST_SIGN_OUT,
        ),
      );
  }
  await logout(signal).finally(() => dispatch(close(SENT_FIRST)));
}

/** Signs out, here and where the member has signed in. The signal is for those who think better of it. */
const sessionDelete =
  (
    community: Community | undefined,
    { onSuccess, onError }: Callbacks,
    signal?: AbortSignal,
  ): AppThunk<Promise<void>> =>
  (dispatch) =>
    new Promise((resolve, reject) => {
      const succeed = (): void => {
        const signOutUrl = findSignOutUrl(community);
        if (signOutUrl) {
          location.assign(signOutUrl);
          return;
        }
        dispatch(init());
        dispatch(push("/login"));
        onSuccess?.();
        resolve();
      };
      leave(signal, dispatch).then(succeed, (error: unknown) => {
        onError?.(error);
        reject(error);
      });
    });

export const sessionActions = { sessionCreate, sessionDelete };

declare module "korvessa-ui/actions/app-actions" {
  interface AppActionGroups {
    session: typeof sessionActions;
  }
}

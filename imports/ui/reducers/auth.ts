/*
 * Keeps who is signed in and which community the app is in, as one immutable map. Two actions fill
 * separate groups of fields, so signing in or out leaves the scope alone and a new scope leaves
 * the person alone.
 */
import type { AuthFields, AuthState } from "korvessa-ui/reducers/auth-state";
import { Map } from "korvessa-vendor/immutable";

export const AUTH_INIT = "AUTH_INIT";
export const AUTH_SET_SCOPE = "AUTH_SET_SCOPE";

type SignedIn = Pick<AuthFields, "isAdmin" | "isKorvessaAdmin" | "loggedIn" | "personId" | "userId">;
type Scope = Pick<AuthFields, "accountId" | "communityId" | "siteId">;

export type AuthAction =
  | Readonly<{ type: typeof AUTH_INIT; payload: SignedIn }>
  | Readonly<{ type: typeof AUTH_SET_SCOPE; payload: Scope }>;

/**
 * Other fields read as undefined until their action arrives, so readers of communityId must allow
 * for that.
 */
const initial: AuthState = Map<AuthFields>({ loggedIn: false });

export default function reducer(state: AuthState = initial, action: AuthAction): AuthState {
  switch (action.type) {
    case AUTH_INIT: {
      const { isAdmin, isKorvessaAdmin, loggedIn, personId, userId } = action.payload;
      // Each set returns a map and leaves the old one untouched, so the chain's result has to be
      // returned.
      return state
        .set("isAdmin", isAdmin)
        .set("isKorvessaAdmin", isKorvessaAdmin)
        .set("loggedIn", loggedIn)
        .set("personId", personId)
        .set("userId", userId);
    }
    case AUTH_SET_SCOPE: {
      const { accountId, communityId, siteId } = action.payload;
      return state.set("accountId", accountId).set("communityId", communityId).set("siteId", siteId);
    }
    // The same map goes back, so comparing by reference shows no change.
    default:
      return state;
  }
}

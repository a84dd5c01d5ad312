/*
 * Builds the two actions that tell the store who is signed in and which community the page is in,
 * and passes the same facts on to monitoring. The two are linked through the store: init looks up
 * the profile for the community that setScope has put there. Before a community is set, a
 * signed-in user therefore has no profile, and the admin flags are undefined.
 */
import { AUTH_INIT, AUTH_SET_SCOPE } from "imports/ui/reducers/auth";
import type { AuthAction } from "imports/ui/reducers/auth";
import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { monitoringClientSetup } from "korvessa-utilities/common/monitoring";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";

export { AUTH_INIT, AUTH_SET_SCOPE };

/**
 * An undefined field means that the browser does not know it (yet), which is not the same as
 * false: isAdmin is undefined as long as no profile is found.
 */
type SecureData = Readonly<{
  loggedIn: boolean;
  userId: string | undefined;
  personId: string | undefined;
  profileId: string | undefined;
  isAdmin: boolean | undefined;
  isKorvessaAdmin: boolean | undefined;
  profile: ReturnType<Collections["people"]["record"]["profileFor"]>;
}>;

/** Who is signed in, and what they are in the community of the store, as far as the browser knows it. */
export function getSecureData(): SecureData {
  // Read without tracking, so that a computation calling this does not run again when the user
  // changes. Null becomes undefined, on which the test for loggedIn relies.
  const userId = nonreactive(signedInUserId) ?? undefined;
  const communityId = globalThis.reduxStore?.getState().auth.get("communityId");
  // The person may not have reached the browser yet. Then loggedIn is true while personId and
  // profileId are undefined.
  const person = userId ? getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId }) : undefined;
  const profile = communityId ? person?.profileFor(communityId) : undefined;
  return {
    loggedIn: userId !== undefined,
    userId,
    personId: person?._id,
    profileId: profile?._id,
    isAdmin: profile?.membership?.isAdmin,
    isKorvessaAdmin: profile?.membership?.isKorvessaAdmin,
    profile,
  };
}

type WithProfileId = Readonly<{ payload: Readonly<{ profileId: string | undefined }> }>;

/** Brings the store in line with who is signed in. */
export function init(): AuthAction & WithProfileId {
  // The profile itself goes to the log and, cut down to its id and names, to monitoring. The
  // store's action carries only the ids and flags.
  const { profile, ...payload } = getSecureData();
  logAppInitialization("auth init", { ...payload, profile });
  monitoringClientSetup({
    ...payload,
    profile: profile && {
      _id: profile._id,
      firstName: profile.firstName ?? undefined,
      lastName: profile.lastName ?? undefined,
    },
  });
  return { type: AUTH_INIT, payload };
}

/** Says in which community the page is. The next visit begins there. */
export function setScope({ accountId, communityId, siteId }: Scope): AuthAction {
  monitoringClientSetup({
    accountId: accountId ?? undefined,
    communityId: communityId ?? undefined,
    siteId: siteId ?? undefined,
  });
  // A scope without a community leaves the cookie of the last one in place, but the store takes on
  // the new scope all the same.
  if (communityId) setCookieScope({ accountId, communityId, siteId });
  return { type: AUTH_SET_SCOPE, payload: { accountId, communityId, siteId } };
}

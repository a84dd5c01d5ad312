/*
 * Tells a view who is signed in, with their profile in the current community and their user
 * record. Ids come from the store's auth state and from the accounts module, and the records are
 * then looked up in the collections. Every path calls onData, so the view is never held back,
 * unlike with communityAware.
 */
import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Somebody with a user, or a visitor. */
export type CurrentPerson = ReturnType<Collections["people"]["findOrAnonymous"]>;
/** How they take part in the community. */
export type CurrentProfile = ReturnType<CurrentPerson["profileFor"]>;

/**
 * All parts are optional, as the view is also drawn with none of them.
 */
type Found = Readonly<{
  person?: CurrentPerson;
  profile?: CurrentProfile;
  user?: Collections["users"]["record"] | undefined;
}>;

/**
 * An absent loggedIn becomes false, so views get a plain boolean.
 */
const mapState = ({ auth }: StoreState) => ({
  isLoggedIn: Boolean(auth.get("loggedIn")),
  personId: auth.get("personId"),
  communityId: auth.get("communityId"),
});

/** Adds who is signed in. A view is also rendered when that is nobody, or not known yet. */
export const currentPersonAware = () =>
  compose(
    withReduxConnect(mapState),
    composeWhileDrawn(
      ({ personId, communityId }: ReturnType<typeof mapState>, onData: OnData<Found>) => {
        const userId = signedInUserId();
        // Either id is enough to look for a person, but without a community there is no profile to
        // ask for. A personId with no communityId therefore gives an empty result.
        if (!communityId || (!personId && !userId)) return onData(null, {});
        const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOrAnonymous({ personId, userId });
        // A visitor can have a person without a user; then the users collection is not asked.
        const user = userId === null ? undefined : getCollection(COLLECTIONS_NAMES.USERS).findOne(userId);
        onData(null, { person, profile: person.profileFor(communityId), user });
      },
      { propsToWatch: ["personId", "communityId"] },
      { composerName: "currentPersonAwareTrackerMapper" },
    ),
  );

export default currentPersonAware;

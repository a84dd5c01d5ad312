import { userId as signedInUserId } from "korvessa-platform/accounts/current-user";
import { getCollection } from "korvessa-platform/collection/registry";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The signed-in user, their person's id, and their profile in the community of the page. A visitor has only an id.
 * Without a connection the user is known by their id alone.
 */
export function useCurrentUser() {
  const communityId = useCommunity()?._id;
  return useTracker(() => {
    const userId = signedInUserId();
    const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOrAnonymous({ userId });
    return {
      personId: person._id,
      profile: communityId ? person.profileFor(communityId) : undefined,
      userId,
      user: userId === null ? undefined : getCollection(COLLECTIONS_NAMES.USERS).findOne(userId),
    };
  }, [communityId]);
}

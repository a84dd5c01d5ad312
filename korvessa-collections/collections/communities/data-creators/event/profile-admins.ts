import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { baseOf, copyOf, ownedBy } from "korvessa-collections/collections/communities/data-creators/helpers";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit, pick } from "korvessa-vendor/lodash";

const { PEOPLE, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** What of somebody's membership belongs to one event: their badge there, and when they came. */
const OF_ONE_EVENT = ["externalId", "checkedInEventAt", "checkedInEventByPersonId"];

/** Lets those look after the new event who look after the other one. What else is known of them, profiles share. */
export const profileAdmins: Creator = (context) => {
  const { communityId } = context;
  for (const profile of ownedBy(baseOf(context), PEOPLE_PROFILES, { "membership.isAdmin": true })) {
    const { personId } = profile;
    if (!personId || !isFields(profile["membership"])) continue;
    const membership = omit(profile["membership"], OF_ONE_EVENT);
    const [person] = getCollection(PEOPLE).table.find({ selector: { _id: personId } });
    const id = getCollection(PEOPLE_PROFILES).insert(
      copyOf(pick(person, "firstName", "lastName"), { personId, membership, communityId }),
    );
    logObjectCreation("Copied profile from all other communities using the synchronizable mixin", id);
  }
};

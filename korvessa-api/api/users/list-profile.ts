import { takesPartElsewhere } from "korvessa-api/utils/access/standing";
import type Community from "korvessa-collections/models/communities/community";
import type Person from "korvessa-collections/models/people/person";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

/**
 * How a person takes part in a community. On the site that lists an account's events whoever is in one of them does: they
 * get a profile there when one is first needed, which stands in no list.
 */
export function profileIn(person: Person, community: Community): Profile | undefined {
  const { _id: communityId } = community;
  const present = person.profileFor(communityId);
  if (present || !community.isAccountContainer() || !takesPartElsewhere(person._id, communityId))
    return present;
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOrCreate({
    ...pick(person, "firstName", "lastName"),
    personId: person._id,
    communityId,
    // Who has registered for an event is not asked again.
    membership: { isVisible: false, firstRegisteredAt: new Date() },
  });
  return person.profileFor(communityId);
}

export function findProfileIn(personId: string, communityId: string): Profile | undefined {
  const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  return person && community && profileIn(person, community);
}

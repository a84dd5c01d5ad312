/*
 * Finds the caller's profile in the present community, first in the collection at hand and,
 * outside a simulation, by a second lookup.
 */
import type Profile from "korvessa-collections/models/people/profile";
import { findProfileIn } from "korvessa-api/api/users/list-profile";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** How the caller takes part in the community; nothing when they do not. */
export function findOwnProfile(call: MethodInvocation): Profile | undefined {
  const { communityId, personId } = participant(call);
  const selector = { personId, communityId, removedAt: null };
  const profiles = collectionHere(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  // This answer is limited to membership; whoever needs other fields has to read the document
  // again.
  const present = profiles.findOne(selector, { fields: { membership: 1 } });
  // A simulation ends with what the first lookup gave, even undefined.
  return present || call.isSimulation ? present : findProfileIn(personId, communityId);
}

/*
 * Refuses a private meeting write that names somebody new whose profile already allows no further
 * request. Inserts and updates share the one path.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { type MeetingChange, refuse } from "korvessa-collections/collections/meetings/rules/meeting-change";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Nobody is drawn into more private meetings than the community allows. */
export function checkRequestQuota({ written, stored, communityId }: MeetingChange): void {
  const { isPrivate, _peopleRoles } = written;
  if (!isPrivate || !communityId || !_peopleRoles) return;
  const present = stored?.peopleIds() ?? [];
  // With Ann stored and Ann and Bob written, only Bob is checked, so a member at their limit
  // doesn't block later changes to meetings they are already in. On insert everybody counts as
  // new.
  const newcomers = Object.keys(_peopleRoles).filter((personId) => !present.includes(personId));
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  for (const personId of newcomers) {
    const profile = profiles.findOne({ personId, communityId });
    if (profile?.cannotRequestPrivateMeeting())
      refuse(`${profile.getFullName()} reached the max private meeting requests.`);
  }
}

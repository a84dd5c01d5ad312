import type Meeting from "korvessa-collections/models/meetings/meeting";
import { requireFewPeople } from "korvessa-api/utils/access/few-people";
import { isAdministrator, isMember } from "korvessa-api/utils/access/standing";
import { permissions } from "korvessa-api/utils/methods/permissions";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  NOT_ALLOWED_ERROR,
  NOT_FOUND_ERROR,
  PERMISSION_DENIED_ERROR,
} from "korvessa-utilities/constants/errors";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED } = ROLES_KEYS;

/** Those who take part in a private meeting arrange it among themselves, as far as the community lets them. */
function mayArrange({ communityId, userId, personId }: MethodInvocation, meeting: Meeting): boolean {
  const roles = meeting.getMembershipFor({ personId })?.getRoles() ?? [];
  return (
    Boolean(meeting.isPrivate) &&
    roles.some(({ key }) => key !== CANCELED && key !== DECLINED) &&
    permissions().can({
      communityId,
      source: userId,
      action: CRUD.READ,
      target: TARGET_ROLES.MEETINGS_PRIVATE_EDIT,
      options: { group: GROUPS.PRIVATE_MEETINGS },
    })
  );
}

function findMeeting(_id: string, { communityId }: MethodInvocation): Meeting {
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id, communityId, removedAt: null });
  if (!meeting) throw new MethodError(NOT_FOUND_ERROR, "This meeting could not be found.");
  return meeting;
}

const denied = (): never => {
  throw new MethodError(PERMISSION_DENIED_ERROR, "You may not change this meeting.");
};

/** Private meetings are changed by their members, all others by administrators. */
export function requireMayChange(call: MethodInvocation, meetingId: string): Meeting {
  const meeting = findMeeting(meetingId, call);
  const { personId, communityId } = call;
  if (isAdministrator(personId, communityId)) return meeting;
  // Somebody else may have called it off while its form was open.
  if (meeting.isPrivate && meeting.canceledAt && meeting.getMembershipFor({ personId }))
    throw new MethodError(NOT_ALLOWED_ERROR, "This meeting has been canceled.");
  if (!mayArrange(call, meeting)) denied();
  return meeting;
}

/** Speakers and hosts also see to the videos of their session. */
export function requireMayShowVideos(call: MethodInvocation, meetingId: string): void {
  const meeting = findMeeting(meetingId, call);
  const { personId, communityId } = call;
  if (
    !isAdministrator(personId, communityId) &&
    !mayArrange(call, meeting) &&
    !meeting.canEditSurveys(personId)
  )
    denied();
}

/**
 * Everybody who is asked to a private meeting must take part in the event, and the caller be allowed to ask them. Only
 * the server knows all of them.
 */
export function requireMayInvite(call: MethodInvocation, peopleIds: readonly string[]): void {
  const { communityId, userId, personId, isSimulation } = call;
  if (isSimulation) return;
  requireFewPeople(call, peopleIds);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const others = peopleIds.filter((id) => id !== personId);
  if (!others.every((id) => isMember(id, communityId)))
    throw new MethodError(NOT_FOUND_ERROR, "Somebody whom you invite does not take part in this event.");
  const requestees = others.map((id) => profiles.findOne({ personId: id, communityId, removedAt: null }));
  permissions().canEveryOrThrow(
    (requestees.length > 0 ? requestees : [null]).map((requestee) => ({
      communityId,
      source: userId,
      action: CRUD.CREATE,
      target: TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP,
      options: { group: GROUPS.PRIVATE_MEETINGS, context: { requestee } },
    })),
  );
}

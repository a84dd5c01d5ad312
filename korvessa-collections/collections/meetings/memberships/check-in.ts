import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import {
  canCreateOrThrow,
  checkIsOpen,
} from "korvessa-collections/collections/meetings/memberships/admission";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import type Profile from "korvessa-collections/models/people/profile";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

type CheckIn = Readonly<{
  personId: string;
  meeting: Meeting;
  communityId: string;
  /** Of whoever reads the badge: a scanner at the door, or the person themselves. */
  interactionProfile: Profile;
  isSelfCheckIn?: boolean | undefined;
  personFullName?: string | undefined;
  /** Lets somebody in who has no seat. */
  isForceCheckIn?: boolean | undefined;
  /** They enter a live meeting, maybe after a break: that never checks them out. */
  isEntering?: boolean | undefined;
  /** When the badge was read, where that is not now. */
  at?: Date | undefined;
}>;

export type CheckInResult =
  /** Nothing was done: somebody has to decide whether the person may come in all the same. */
  | Readonly<{ isMeetingOverCapacity: boolean; isMissingMembership: boolean }>
  | Readonly<{ isFastScan: true; pathToRedirect: string | false; fastScanMessage: string }>;

/** In milliseconds. A scan that is older has waited on a device without a connection. */
const LATE = 1000;

/**
 * Checks a person in at a meeting; a later scan of the same badge checks them out. What was scanned without a connection
 * lets people in alone, since nobody at the door could see whether they were inside.
 */
export const checkIn = (scan: CheckIn): CheckInResult => atomic(() => readBadge(scan));

function readBadge(scan: CheckIn): CheckInResult {
  const { personId, meeting, communityId, interactionProfile, isSelfCheckIn, isForceCheckIn } = scan;
  const { at = new Date() } = scan;
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const seat = { personId, meetingId: meeting._id, communityId };
  const present = memberships.findOne(seat);
  const isMeetingOverCapacity = meeting.isOverCapacity();
  const isMissingMembership = !present;
  // Who is inside needs no seat any more.
  if (!isForceCheckIn && !present?.checkedInAt) {
    if (isSelfCheckIn && isMissingMembership && isMeetingOverCapacity)
      throw new MethodError(`"${meeting.name}" is already full.`);
    if (!isSelfCheckIn && (isMissingMembership || present?.isWaitListed))
      return { isMeetingOverCapacity, isMissingMembership };
  }
  if (isSelfCheckIn && !present?.checkedInAt) checkIsOpen(meeting);
  const membership = present ?? join(scan);

  const stamp = (name: "checkedIn" | "checkedOut"): void => {
    const $set = {
      [`${name}At`]: at,
      [`${name}ByPersonId`]: interactionProfile.personId,
      // Whom somebody at the door lets in has a seat.
      ...(isForceCheckIn && { _waitListNow: false }),
    };
    memberships.update(seat, { $set });
  };
  const answer = (done: string): CheckInResult => ({
    isFastScan: true,
    pathToRedirect: Boolean(isSelfCheckIn) && `/${APP_PATHS.MEETING}/${meeting._id}`,
    fastScanMessage: `${done} "${meeting.name}".`,
  });
  const { personFullName: name } = scan;
  // Scans of several doors come in any order: the first one tells when somebody has come.
  if (!membership.checkedInAt || at < membership.checkedInAt) {
    stamp("checkedIn");
    return answer(isSelfCheckIn ? "You are checked-in into" : `${name} checked-in into`);
  }
  const isLate = Date.now() - Number(at) > LATE;
  if (isLate || scan.isEntering || !membership.isReadyToCheckout(at))
    return answer(isSelfCheckIn ? "You are already checked-in into" : `${name} is already checked-in into`);
  stamp("checkedOut");
  return answer(isSelfCheckIn ? "You are checked-out of" : `${name} checked-out of`);
}

/** Makes somebody a member who comes without a seat, when whoever checks them in may do that. */
function join({ personId, meeting, communityId, interactionProfile, isForceCheckIn }: CheckIn): Membership {
  const meetingId = meeting._id;
  getCollection(COLLECTIONS_NAMES.PERMISSIONS).canOrThrow({
    communityId,
    source: interactionProfile,
    action: CRUD.CREATE,
    target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
    options: { group: GROUPS.MEETINGS, context: { meeting } },
  });
  canCreateOrThrow({ meetingId, personId }, { overCapacityCheck: !isForceCheckIn });
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const created = memberships.findOne(memberships.insert({ meetingId, personId, communityId }));
  if (created) return created;
  throw new Error(
    `Error creating membership during checking for personId=${personId}, meetingId=${meetingId}`,
  );
}

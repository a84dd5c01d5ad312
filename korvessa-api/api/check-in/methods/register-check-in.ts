/*
 * Checks a person in, either at one meeting or at the event as a whole, and answers with their
 * name for whoever has read the code. `registerCheckIn` first settles who is scanning, whether for
 * themselves, and whether as event staff. It adds these facts to the request and hands it to
 * `enterMeeting` or `enterEvent`, which leave the writing to the collections. Refusals travel as
 * thrown MethodErrors. The method at the end is the narrow way in for clients: a meeting, and the
 * caller as the one who comes.
 */
import type { CheckInResult } from "korvessa-collections/collections/meetings/memberships/check-in";
import type Profile from "korvessa-collections/models/people/profile";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { findPersonId } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { isServer } from "korvessa-platform/environment";
import type { Collections } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import {
  isAllowedToCreateEventCheckIn,
  isScannerNotAllowedForEventStaffCheckIn,
} from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

type CheckIn = Readonly<{
  /** Who reads the code. */
  userId: string;
  communityId: string;
  /** Who comes. */
  personId: string;
  /** To a meeting; else to the event itself. */
  meetingId?: string | undefined;
  /** Lets somebody in who has no seat. */
  isForceCheckIn?: boolean | undefined;
  /** They enter: that never checks them out. */
  isEntering?: boolean | undefined;
  /** When the code was read. Those who check themselves in do so now. */
  at?: Date | undefined;
}>;

export type CheckedIn = Readonly<{ isCheckIn: true; personId: string; personFullName: string }> &
  (CheckInResult | Readonly<{ isFastScan: true; fastScanMessage: string }>);

/**
 * Whoever has been removed counts as not taking part. An undefined personId, as when no person is
 * found for a user, is refused without a query.
 */
function findProfile(personId: string | undefined, communityId: string): Profile {
  const selector = { personId, communityId, removedAt: null };
  const profile = personId && collectionHere(PEOPLE_PROFILES).findOne(selector);
  if (!profile) throw new MethodError("This person does not take part in this event");
  return profile;
}

/**
 * The meeting must belong to the community and, on the server, be readable for the one who scans,
 * not for the one who comes. Both failures give the same error, so it does not tell a hidden
 * meeting from one that does not exist. Off the server the check of reading rights is left out.
 */
function findMeeting(meetingId: string, { userId, communityId }: CheckIn) {
  const selector = { _id: meetingId, communityId };
  const viewer = isServer && new Viewer({ communityId }, userId);
  const meeting = collectionHere(MEETINGS).findOne(selector);
  if (!meeting || (viewer && selectReadable(viewer, MEETINGS, { selector }).count() === 0))
    throw new MethodError("This session could not be found in this event");
  return meeting;
}

/** Whoever has read the code may hear only later why somebody was refused, and of whom. */
const aboutPerson = (error: unknown, personFullName: string): unknown =>
  error instanceof MethodError
    ? new MethodError(error.error, error.reason, { ...Object(error.details), personFullName })
    : error;

/**
 * Checks somebody in, at the event or at a meeting; there the next time out. Everybody may do that for themselves, and
 * those who work for the event for others.
 */
export function registerCheckIn(given: CheckIn): CheckedIn {
  const { userId, communityId, personId } = given;
  const interactionProfile = findProfile(findPersonId(userId), communityId);
  const isSelfCheckIn = personId === interactionProfile.personId;
  const community = collectionHere(COMMUNITIES).findOne(communityId);
  const isEventStaff = !isScannerNotAllowedForEventStaffCheckIn(community, interactionProfile);
  // Stands before the lookup of the other person, so somebody who may not check others in hears
  // the same whether or not that person takes part.
  if (!isSelfCheckIn && !isEventStaff) throw new MethodError("Only event staff can check other people in");
  const personFullName = findProfile(personId, communityId).getFullName();
  // A wish to force from somebody who is not event staff is dropped without an error, and the
  // check-in goes on without it.
  const isForceCheckIn = given.isForceCheckIn && isEventStaff;
  const at = isSelfCheckIn ? undefined : given.at;
  // The spread comes first, so that the force and the time worked out above replace those that
  // were handed in.
  const scan = { ...given, interactionProfile, isSelfCheckIn, personFullName, isForceCheckIn, at };
  try {
    const result = given.meetingId ? enterMeeting(given.meetingId, scan) : enterEvent(community, scan);
    return { isCheckIn: true, personId, personFullName, ...result };
  } catch (error) {
    throw isSelfCheckIn ? error : aboutPerson(error, personFullName);
  }
}

type Scan = CheckIn &
  Readonly<{ interactionProfile: Profile; isSelfCheckIn: boolean; personFullName: string }>;

function enterMeeting(meetingId: string, scan: Scan): CheckInResult {
  return collectionHere(MEETINGS_MEMBERSHIPS).checkIn({ ...scan, meeting: findMeeting(meetingId, scan) });
}

function enterEvent(
  community: Collections["communities"]["record"] | undefined,
  { communityId, personId, interactionProfile, isSelfCheckIn, personFullName, at }: Scan,
): Readonly<{ isFastScan: true; fastScanMessage: string }> {
  // The permission asked for below is that of the one who scans; the new name is the one the
  // helper expects.
  const personProfile = interactionProfile;
  if (
    !community?.isEventCheckInEnabled ||
    !(isSelfCheckIn || isAllowedToCreateEventCheckIn({ community, personProfile }))
  )
    throw new MethodError("There is no check-in at this event");
  const interactionPersonId = interactionProfile.personId;
  // Coming a second time is no error: isNew is then false, and somebody checking themselves in
  // reads "You are already checked-in into" and the event's name.
  const isNew = collectionHere(PEOPLE_PROFILES).checkIn({ communityId, personId, interactionPersonId, at });
  const who = isSelfCheckIn ? "You are" : `${personFullName} is`;
  const fastScanMessage = `${who} ${isNew ? "" : "already "}checked-in into "${community.name}".`;
  return { isFastScan: true, fastScanMessage };
}

const argumentSchema = identifiable("meetingId").extend(scopedSchema);

/** Notes that the caller has come to a meeting, as when they join its video. */
export const registerCheckInMethod = new ValidatedMethod<
  DocumentOf<typeof argumentSchema>,
  CheckedIn | undefined
>({
  name: "checkIn/checkIn#register",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ meetingId }) {
    const { isSimulation, userId } = this;
    // A simulation has no result to show, and without a user there is nobody to check in; both
    // answer undefined and write nothing.
    if (isSimulation || !userId) return undefined;
    // The caller's own participation supplies person and community. Joining a video twice must not
    // count as leaving, hence isEntering.
    return registerCheckIn({ ...participant(this), userId, meetingId, isEntering: true });
  },
});

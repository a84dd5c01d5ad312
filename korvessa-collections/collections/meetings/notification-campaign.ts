/*
 * Sends system campaigns to the people of a meeting when something has become of it. One function
 * writes a single campaign to everybody still concerned; the other writes one to each person who
 * has been taken off a private meeting and whom the first would no longer find among its people.
 * Both leave out whoever made the change, taken from the current caller, and name that person as
 * the author.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { currentCaller } from "korvessa-platform/methods/invocation";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { isUncertain } from "korvessa-collections/collections/meetings/video/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import type Person from "korvessa-collections/models/people/person";
import PrivateMeeting from "korvessa-collections/models/meetings/private-meeting";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  SYSTEM_CAMPAIGNS,
  type SystemCampaignName,
} from "korvessa-utilities/constants/communication/system-campaigns";
import { type NotificationType, TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

/**
 * These types make sense for private meetings alone; with any other meeting they are logged and
 * dropped.
 */
const ABOUT_PRIVATE: readonly NotificationType[] = [
  TYPES.MEETING_PRIVATE_CHANGED,
  TYPES.MEETING_PRIVATE_CANCELED,
];

/** Whoever does it need not hear of it. */
const findAuthor = (): Person | undefined =>
  getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId: currentCaller()?.userId ?? "" });

/** Tells the people of a meeting what has become of it, besides those who don't come and whoever has done it. */
export function createMeetingNotificationCampaign({
  meetingId,
  type,
  systemCampaignName,
  except = [],
}: Readonly<{
  meetingId: string;
  type: NotificationType;
  systemCampaignName: SystemCampaignName;
  /** The people who hear of it otherwise. */
  except?: readonly (string | undefined)[];
}>): void {
  // Outside the server the meeting stays undefined, so the function ends without a campaign.
  const meeting = isServer ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
  if (!meeting) return;
  const { communityId, name, isPrivate, startsAt, hasStartTime } = meeting;
  if (ABOUT_PRIVATE.includes(type) && !isPrivate) {
    _console.error("Tried to create private campaign type for not private meeting!", { meetingId, type });
    return;
  }
  const personFields = { userId: 1 } as const;
  // Private meetings leave out people by role, canceled or declined; other meetings name whom they
  // want, speakers and attendees.
  const people =
    meeting instanceof PrivateMeeting
      ? meeting.peopleWithoutRoles([ROLES_KEYS.CANCELED, ROLES_KEYS.DECLINED], personFields)
      : meeting.getSpeakersAndAttendees({ personFields });
  const author = findAuthor();
  // Picks and filters in one pass, as an empty array adds nothing: of three people, one the author
  // and one in `except`, a single userId remains.
  const audienceList = people.flatMap(({ _id, userId }) =>
    userId === author?.userId || except.includes(_id) ? [] : userId,
  );
  // With nobody left to tell, no campaign is created at all.
  if (audienceList.length === 0) return;
  createSystemCampaign({
    communityId,
    systemCampaignName,
    audienceList,
    authorId: author?._id,
    userData: null,
    notificationData: { meetingId, type, name, isPrivate, startsAt, hasStartTime },
  });
}

/** A private meeting as its people know it. */
type Known = Partial<
  Pick<
    Meeting,
    "name" | "startsAt" | "hasStartTime" | "canceledAt" | "enabledForZEMLO" | "isTalkNow" | "externalWebinar"
  >
>;

/**
 * Whoever was in a private meeting and is not any more would go there in vain: they hear that it is canceled for them, if
 * they have heard of it and have not refused.
 */
export function tellTakenOff(meeting: Meeting, known: Known, before: readonly Membership[]): void {
  // `known` and `before` hold the state before the change, `meeting` the one after it; mixing them
  // up would tell the wrong people or give the wrong time.
  const { _id: meetingId, communityId } = meeting;
  // A meeting that was already called off is expected by nobody, and one that has ended or is
  // removed needs no such message.
  if (known.canceledAt || isUncertain(known) || meeting.removedAt || meeting.hasEnded(0)) return;
  // Whoever still belongs to the meeting under any membership is not taken off, so people are
  // compared and not memberships.
  const present = new Set(meeting.peopleIds());
  const author = findAuthor();
  for (const membership of before) {
    const { _id: membershipId, personId } = membership;
    if (!personId || present.has(personId) || personId === author?._id) continue;
    // The roles are those of the old membership: who had refused or canceled by then was not going
    // to come.
    if (membership.includesDeclinedRole() || membership.includesCanceledRole()) continue;
    const userId = membership.getPerson({ fields: { userId: 1 } })?.userId;
    // The audience consists of user ids, so a person without one can't be reached.
    if (!userId) continue;
    // Name and time are the ones these people knew, so that they recognise the meeting even if it
    // was moved or renamed in the same change.
    const { name, startsAt, hasStartTime } = known;
    const type = TYPES.MEETING_PRIVATE_CANCELED;
    // One campaign for each person, because the notification carries the id of their own former
    // membership.
    createSystemCampaign({
      communityId,
      systemCampaignName: SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_TAKEN_OFF_NOTIFICATION,
      audienceList: [userId],
      authorId: author?._id,
      userData: null,
      notificationData: { meetingId, membershipId, type, name, isPrivate: true, startsAt, hasStartTime },
    });
  }
}

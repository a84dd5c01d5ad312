import { getCollection } from "korvessa-platform/collection/registry";
import { createForum } from "korvessa-collections/collections/meetings/create-forum";
import {
  clearCeuCreditMark,
  setCeuCreditMark,
} from "korvessa-collections/collections/meetings/ceu-credit-mark";
import { makeMandatory } from "korvessa-collections/collections/meetings/mandatory";
import {
  createNotificationCampaign,
  findAsked,
} from "korvessa-collections/collections/meetings/memberships/campaigns";
import {
  fillSeats,
  seatMembersElsewhere,
} from "korvessa-collections/collections/meetings/memberships/wait-list";
import {
  createMeetingNotificationCampaign,
  tellTakenOff,
} from "korvessa-collections/collections/meetings/notification-campaign";
import { updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import { remindAnew } from "korvessa-collections/collections/meetings/reminders";
import { markToProcessTradeShows } from "korvessa-collections/collections/meetings/trade-shows";
import { scheduleCalendarsUpdate } from "korvessa-collections/collections/meetings/update-calendars";
import {
  followMeeting,
  type FollowOptions,
  type PreviousMeeting,
} from "korvessa-collections/collections/meetings/video/follow-meeting";
import { moveScheduledStreams } from "korvessa-collections/helpers/scheduled-stream";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { isPeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { isEqual, partition } from "korvessa-vendor/lodash";

/** A meeting that has changed. */
export type Changed = Readonly<{
  meeting: Meeting;
  previous: PreviousMeeting;
  /** The people that the write has named. */
  peopleRoles: unknown;
  /** Who was in a private meeting before. */
  members?: readonly Membership[];
  video: FollowOptions;
}>;

const differ = (
  { meeting, previous }: Changed,
  ...fields: readonly (keyof PreviousMeeting & keyof Meeting)[]
) => fields.some((field) => !isEqual(meeting[field] ?? undefined, previous[field] ?? undefined));

/** What follows when a meeting changes, in this order. */
const CONSEQUENCES: readonly ((changed: Changed) => void)[] = [
  followPeople,
  followSeats,
  followExclusion,
  followRequests,
  followCredits,
  followVideo,
  followStreams,
  followTradeShow,
  followForum,
  followSearch,
  followCalendars,
  followReminders,
  tellPeople,
];

export function followChange(given: Changed): void {
  const { meeting, peopleRoles } = given;
  const namesPeople = meeting.isPrivate && isPeopleRoles(peopleRoles);
  const changed = { ...given, ...(namesPeople && { members: meeting.memberships() }) };
  for (const follow of CONSEQUENCES) follow(changed);
}

function followPeople({ meeting, previous, peopleRoles, members }: Changed): void {
  const { _id: meetingId, communityId, mandatory, isPrivate } = meeting;
  if (isPeopleRoles(peopleRoles)) {
    updateMemberships(meetingId, { communityId, mandatory, isPrivate, _peopleRoles: peopleRoles });
    if (members && previous.isPrivate) tellTakenOff(meeting, previous, members);
  }
  if (mandatory && !previous.mandatory) makeMandatory({ communityId, meetingId });
}

/** A larger room, or another day for what was over, has seats for those who wait. */
function followSeats(changed: Changed): void {
  if (differ(changed, "capacity", "enabledForWaitList", "_endsAt", "canceledAt", "removedAt", "labelsIds"))
    fillSeats(changed.meeting._id);
}

/** Whom this meeting has kept out of others gets a seat there when it does so no longer. */
function followExclusion(changed: Changed): void {
  if (!differ(changed, "canceledAt", "removedAt", "labelsIds")) return;
  const exclusive = { _id: { $in: [...(changed.previous.labelsIds ?? [])] }, isExclusiveOnMyAgenda: true };
  if (getCollection(COLLECTIONS_NAMES.LABELS).table.count({ selector: exclusive, limit: 1 }) > 0)
    seatMembersElsewhere(changed.meeting);
}

/** Who has asked for a private meeting may ask for another one when it does not take place. */
function followRequests(changed: Changed): void {
  if (!changed.meeting.isPrivate || !differ(changed, "canceledAt", "removedAt")) return;
  for (const profile of changed.meeting.getPeopleProfiles()) profile.updateCounts();
}

/** Who was there has as many credits for the meeting as it gives now. */
function followCredits(changed: Changed): void {
  if (!differ(changed, "ceuCredit", "canceledAt")) return;
  const { _id: meetingId, communityId, ceuCredit, canceledAt } = changed.meeting;
  const credits = getCollection(COLLECTIONS_NAMES.CEU_CREDITS);
  if (!ceuCredit) {
    clearCeuCreditMark(changed.meeting);
    credits.remove({ meetingId, communityId });
    return;
  }
  setCeuCreditMark(changed.meeting);
  credits.update({ meetingId, communityId }, { $set: { credits: ceuCredit } }, { multi: true });
  // Some may have been there before it gave any, or took place after all: a job, since there may be thousands.
  if (!canceledAt && (!changed.previous.ceuCredit || changed.previous.canceledAt))
    createJob({ type: JOB_TYPES.MEETINGS_GIVE_CREDITS, params: { communityId, meetingId } });
}

function followVideo({ meeting, previous, video }: Changed): void {
  followMeeting(meeting, previous, video);
}

function followStreams(changed: Changed): void {
  if (differ(changed, "startsAt", "_endsAt")) moveScheduledStreams(changed.meeting);
}

/**
 * A new trade show gets its booths, which are called off and on again with it. They are open to whom it is: an update that
 * says nothing has their roles looked at again.
 */
function followTradeShow(changed: Changed): void {
  const { meeting, previous } = changed;
  const { _id: parentId, communityId, canceledAt } = meeting;
  // It may have been called off before all of them were made.
  if (meeting.isTradeShow && !canceledAt && (!previous.isTradeShow || previous.canceledAt))
    markToProcessTradeShows({ _id: parentId });
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const booths = { parentId, communityId, isChildTradeShow: true };
  const options = { multi: true, noHooks: true };
  // Phones ask for what has changed since.
  const updatedAt = new Date();
  if (differ(changed, "rolesIds")) meetings.update(booths, { $set: { updatedAt } }, options);
  if (!meeting.isTradeShow || !differ(changed, "canceledAt")) return;
  const alike = { ...booths, canceledAt: previous.canceledAt ?? null };
  const change = canceledAt
    ? { $set: { canceledAt, updatedAt } }
    : { $set: { updatedAt }, $unset: { canceledAt: "" } };
  meetings.update(alike, change, options);
}

/** A meeting that is now held on the net, or no longer, is talked about elsewhere. */
function followForum(changed: Changed): void {
  if (differ(changed, "enabledForZEMLO", "enabledForVirtualVideos", "isPoster")) createForum(changed.meeting);
}

/** A parent and a room are found by the meeting's name too. */
function followSearch(changed: Changed): void {
  if (!differ(changed, "name", "isPrivate", "parentId", "removedAt")) return;
  const { meeting, previous } = changed;
  const request = { clearAll: true, searchCacheEntryId: meeting._id };
  meeting.parent()?.updateSearchCache(request);
  if (previous.parentId !== meeting.parentId && previous.parentId)
    getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(previous.parentId)?.updateSearchCache(request);
  if (meeting.locationId)
    getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS)
      .findOne(meeting.locationId)
      ?.updateSearchCache(request);
}

function followCalendars(changed: Changed): void {
  if (differ(changed, "startsAt", "isPrivate", "parentId", "canceledAt", "removedAt"))
    scheduleCalendarsUpdate(changed.meeting.communityId);
}

function followReminders(changed: Changed): void {
  if (differ(changed, "startsAt", "canceledAt")) remindAnew(changed.meeting);
}

function tellPeople(changed: Changed): void {
  const { _id: meetingId, isPrivate, canceledAt, removedAt } = changed.meeting;
  if (removedAt) return;
  if (canceledAt) {
    if (changed.previous.canceledAt) return;
    createMeetingNotificationCampaign({
      meetingId,
      type: isPrivate ? TYPES.MEETING_PRIVATE_CANCELED : TYPES.MEETING_CANCELLED,
      systemCampaignName: isPrivate
        ? SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION
        : SYSTEM_CAMPAIGNS.SEND_PUBLIC_MEETING_CANCELED_NOTIFICATION,
    });
  } else if (isPrivate && differ(changed, "startsAt", "duration", "locationId", "canceledAt")) {
    const { meeting, previous, members } = changed;
    const open = meeting.getMemberships({ withRoleKey: ROLES_KEYS.UNRESPONDED });
    // Whoever had refused, or was taken off, has just been told by themselves.
    const back = members ? findAsked(meeting) : [];
    const isIn = (some: readonly Membership[], { _id }: Membership): boolean =>
      some.some((each) => each._id === _id);
    const [known, invited] = partition(
      open,
      (each) => !members || (isIn(members, each) && !isIn(back, each)),
    );
    // When it takes place after all, those who have not answered are asked: some may not have heard of it yet.
    const asked = previous.canceledAt ? known : [];
    for (const membership of asked) createNotificationCampaign(membership, meeting);
    createMeetingNotificationCampaign({
      meetingId,
      type: TYPES.MEETING_PRIVATE_CHANGED,
      systemCampaignName: SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION,
      except: [...invited, ...asked, ...back].map(({ personId }) => personId),
    });
  }
}

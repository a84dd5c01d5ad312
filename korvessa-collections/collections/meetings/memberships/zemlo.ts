import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { outbox } from "korvessa-platform/jobs/outbox";
import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { Id, schema } from "korvessa-platform/schema/schema";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const MEMBER_WORK = {
  ADD_PANELIST: "addPanelist",
  REMOVE_PANELIST: "removePanelist",
  REGISTER: "registerMember",
} as const;

const find = (membershipId: string): Membership | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(membershipId);

const memberSchema = schema({ membershipId: Id });

const panelistSchema = schema({
  meetingId: Id,
  communityId: Id,
  personId: Id,
  zoomPanelistId: String,
  /** Who goes on as one of the audience needs another way in, once this one is closed. */
  isRegisteredNext: { type: Boolean, optional: true },
  membershipId: Id,
});

const register = (membershipId: string): void =>
  outbox.add(MEMBER_WORK.REGISTER, { membershipId }, { isAwaited: false });

outbox.define(MEMBER_WORK.ADD_PANELIST, {
  async run(data) {
    const { meetingId, personId } = find(memberSchema.parse(data).membershipId) ?? {};
    if (meetingId && personId) await videoService.get().addPanelist(meetingId, personId);
  },
});

outbox.define(MEMBER_WORK.REMOVE_PANELIST, {
  async run(data) {
    const { isRegisteredNext, membershipId, ...panelist } = panelistSchema.parse(data);
    const { meetingId, personId } = panelist;
    try {
      await videoService.get().removePanelist(panelist);
    } catch (error) {
      const who = `{meeting: ${meetingId}, person: ${personId}}`;
      _console.warn(`Error while removing panelist for ${who}`, error);
      throw error;
    }
    if (isRegisteredNext) register(membershipId);
  },
});

outbox.define(MEMBER_WORK.REGISTER, {
  async run(data) {
    const membership = find(memberSchema.parse(data).membershipId);
    if (!membership) return;
    try {
      await videoService.get().updateMembershipZemloData(membership);
    } catch (error) {
      _console.error("Failed to update meeting registrant", membership, error);
      throw error;
    }
  },
});

/** As what the video service knows somebody; nobody is two of them there. */
function partOf(membership: Membership, rolesIds?: readonly string[]) {
  const roles = membership.getRoles(rolesIds);
  const isHost = roles.some(({ enabledForWebinarHost }) => enabledForWebinarHost);
  const isPanelist = roles.some(({ enabledForWebinarPanelist }) => enabledForWebinarPanelist);
  return { isHost, isPanelist, isPlain: !isHost && !isPanelist };
}

/**
 * Gives a member their own way into a live meeting, as what they are in it. A change among those who present is
 * awaited; the audience's registrations follow in the background. Who waits for a seat gets theirs when they have it.
 */
export function setRegistrantsAndPanelists(
  membership: Membership,
  isForced = false,
  previousRolesIds: readonly string[] = [],
): void {
  if (!isServer) return;
  const meeting = membership.getMeeting();
  if (!meeting?.enabledForZEMLO || !meeting.community()?.isTradeShowOrVirtualMeetingsEnabled()) return;
  // Once the meeting is there, the service asks for all its members.
  if (!meeting.externalWebinar?.id) return;

  const now = partOf(membership);
  const before = partOf(membership, previousRolesIds);
  const isChanged = now.isHost !== before.isHost || now.isPanelist !== before.isPanelist;
  if (!isChanged && !isForced && (now.isPlain || membership.externalWebinar?.startUrl)) return;

  changeStartUrl(membership, meeting, { isHost: now.isHost, wasHost: before.isHost });

  const { _id: membershipId, communityId, meetingId, personId } = membership;
  const { zoomPanelistId } = membership.externalWebinar ?? {};
  const isRegistered = now.isPlain
    ? !membership.isWaitListed
    : meeting.isMeeting() && now.isPanelist && !now.isHost;
  if (before.isPanelist && zoomPanelistId && (!now.isPanelist || now.isHost))
    outbox.add(MEMBER_WORK.REMOVE_PANELIST, {
      ...{ membershipId, communityId, meetingId, personId, zoomPanelistId },
      isRegisteredNext: isRegistered,
    });
  else if (meeting.isWebinar() && now.isPanelist && !now.isHost)
    outbox.add(MEMBER_WORK.ADD_PANELIST, { membershipId });
  else if (isRegistered) register(membershipId);
}

/** Only a host has the link that starts the meeting. */
function changeStartUrl(
  { _id, communityId }: Membership,
  { externalWebinar }: Meeting,
  { isHost, wasHost }: Readonly<Record<"isHost" | "wasHost", boolean>>,
): void {
  const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
  const startUrl = externalWebinar?.startUrl;
  if (wasHost && !isHost)
    memberships.update(_id, { $unset: { "externalWebinar.startUrl": "" } }, { communityId });
  if (isHost && startUrl)
    memberships.update(_id, { $set: { "externalWebinar.startUrl": startUrl } }, { communityId });
}

/** Who has left need not be waited for: their place among those who present is closed until it is done. */
export function removePanelist(
  { _id: membershipId, communityId, meetingId, personId, externalWebinar }: Membership,
  meeting: Meeting | undefined,
): void {
  const { zoomPanelistId } = externalWebinar ?? {};
  if (!meeting?.enabledForZEMLO || !zoomPanelistId) return;
  const panelist = { membershipId, communityId, meetingId, personId, zoomPanelistId };
  outbox.add(MEMBER_WORK.REMOVE_PANELIST, panelist, { isAwaited: false });
}

/** The members of live meetings to come who have no way in. */
export function findMembershipsMissingZoomData(communityId?: string): Membership[] {
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).find(
    { enabledForZEMLO: true, _endsAt: { $gt: new Date() }, ...(communityId && { communityId }) },
    { fields: { _id: 1 } },
  );
  const meetingId = { $in: meetings.map(({ _id }) => _id) };
  const missing = {
    "externalWebinar.joinUrl": null,
    "externalWebinar.startUrl": null,
    waitListedAt: null,
  };
  return getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
    .find({ meetingId, ...missing })
    .fetch();
}

export function reprocessMembershipsMissingZoomData(communityId?: string): void {
  for (const membership of findMembershipsMissingZoomData(communityId))
    try {
      setRegistrantsAndPanelists(membership, true);
    } catch (error) {
      _console.error("fixMembershipsWithoutZoomData error on membership", membership, error);
    }
}

/** The meeting is a new one at the video service, so its members need new ways in. */
handleJobs(JOB_TYPES.MEETINGS_ZEMLO_UPDATE_REGISTRANTS, (job) => {
  const membership = find(memberSchema.parse(job.data).membershipId);
  if (membership) setRegistrantsAndPanelists(membership, true);
});

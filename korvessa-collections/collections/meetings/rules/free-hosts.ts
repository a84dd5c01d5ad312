/*
 * Decides whether a write to a public virtual meeting or trade show calls for a host account, and
 * if so asks the video service with the time, capacity and licences needed. Meetings that are
 * private, canceled or removed leave early, as do updates that change nothing of importance to
 * hosts. For the mode, the capacity and the trade show flag, the written value goes before the
 * stored one.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  becomes,
  isMoved,
  type MeetingChange,
  refuse,
  timesAfter,
} from "korvessa-collections/collections/meetings/rules/meeting-change";
import { findExhibitors } from "korvessa-collections/collections/meetings/trade-show-booths";
import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import {
  MEETINGS_ZEMLO_CAPACITIES_ALL,
  MEETINGS_ZEMLO_HOST_TYPES,
  MEETINGS_ZEMLO_MODE,
} from "korvessa-utilities/constants/meetings";

/** A public video meeting needs a host account that is free; a trade show one for each exhibitor. */
export function checkFreeHosts(change: MeetingChange): void {
  const { written, stored, communityId } = change;
  // The empty default lets a new meeting, which has nothing stored, go through the same test.
  const isOver = (meeting: Partial<MeetingChange["written"]> = {}) => meeting.canceledAt || meeting.removedAt;
  if (isOver(written) || isOver(stored) || written.isPrivate || stored?.isPrivate) return;
  if (!written.enabledForZEMLO && !written.isTradeShow) return;

  // A field that the write leaves out is no change. With a stored capacity of 100, writing 100
  // again gives false and writing 300 gives true.
  const differs = (field: "meetingZEMLOMode" | "capacity"): boolean =>
    written[field] !== undefined && written[field] !== stored?.[field];
  const isTradeShowNow = becomes(change, "isTradeShow");
  const needsHosts =
    !stored ||
    differs("meetingZEMLOMode") ||
    differs("capacity") ||
    becomes(change, "enabledForZEMLO") ||
    isTradeShowNow ||
    isMoved(change);
  if (!needsHosts) return;

  const community = communityId
    ? getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)
    : undefined;
  if (!communityId || !community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_ZEMLO))
    return refuse("Virtual meetings feature not enabled, please contact support");
  // Just a new meeting has to bring its mode; an update without one falls back on the stored mode
  // below.
  if (!stored && !written.meetingZEMLOMode) refuse("ZEMLO mode not set.");

  const mode = written.meetingZEMLOMode ?? stored?.meetingZEMLOMode;
  const { BASIC, LICENSED } = MEETINGS_ZEMLO_HOST_TYPES;
  const isTradeShow = written.isTradeShow ?? stored?.isTradeShow;
  // A trade show is checked with a fixed capacity, whatever its own says. Exhibitors count only
  // when this write makes the meeting a trade show: five need five licences and none still needs
  // one. In other cases one is enough.
  videoService.get().check({
    startsAt: timesAfter(change).startsAt,
    duration: timesAfter(change).duration,
    communityId,
    zoomMeetingId: stored?.externalWebinar?.id,
    capacity: isTradeShow
      ? MEETINGS_ZEMLO_CAPACITIES_ALL.THREE_HUNDRED
      : (written.capacity ?? stored?.capacity),
    necessaryLicenses: isTradeShowNow ? Math.max(1, findExhibitors(communityId).length) : 1,
    type: mode === MEETINGS_ZEMLO_MODE.PRIVATE_MEETING ? BASIC : LICENSED,
    isWebinar: mode === MEETINGS_ZEMLO_MODE.WEBINAR,
  });
}

/*
 * Turns the id of a meeting membership into an award for its profile, or into undefined when the
 * membership or its meeting is not found, the meeting is of an excluded kind, or the attendee role
 * is missing.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Only a session that somebody has chosen themselves counts. */
export function joinMeeting({ id }: Readonly<{ id: string }>): Award | undefined {
  const membership = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(id);
  const meeting = membership?.getMeeting();
  if (!membership || !meeting) return undefined;
  const { isPrivate, mandatory, isTradeShow, isTalkNow, isChildTradeShow } = meeting;
  const isNoSession = isPrivate || mandatory || isTradeShow || isTalkNow || isChildTradeShow;
  if (isNoSession || !membership.includesAttendeeRole()) return undefined;
  // A membership without a profile still gets an award, with `profileId` undefined.
  return {
    profileId: membership.getProfile({ fields: { _id: 1 } })?._id,
    refIds: { meetingId: meeting._id },
  };
}

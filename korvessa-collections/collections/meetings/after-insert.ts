/*
 * Sets up what belongs to a newly inserted meeting, in one pass steered by the meeting's own
 * flags. Memberships and counts come first, in the browser and on the server; the steps after the
 * isServer check run on the server alone. There the poll, the mandatory memberships, the credit
 * mark and the trade show each hang on a flag, while the forum and the video step are called for
 * every meeting.
 */
import { isServer } from "korvessa-platform/environment";
import { setCeuCreditMark } from "korvessa-collections/collections/meetings/ceu-credit-mark";
import { createForum } from "korvessa-collections/collections/meetings/create-forum";
import { createDefaultPoll } from "korvessa-collections/collections/meetings/default-poll";
import { makeMandatory } from "korvessa-collections/collections/meetings/mandatory";
import { updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import { markToProcessTradeShows } from "korvessa-collections/collections/meetings/trade-shows";
import { scheduleCalendarsUpdate } from "korvessa-collections/collections/meetings/update-calendars";
import { followMeeting } from "korvessa-collections/collections/meetings/video/follow-meeting";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { isPeopleRoles } from "korvessa-schema/models/meetings/meeting";

/** What a new meeting brings with it. The browser shows its people at once, and leaves the rest to the server. */
export function equipMeeting(
  meeting: Meeting,
  { peopleRoles, skipCalendars }: Readonly<{ peopleRoles: unknown; skipCalendars: boolean }>,
): void {
  const { _id: meetingId, communityId, mandatory, isPrivate, isTradeShow, ceuCredit } = meeting;
  // The value arrives as unknown, so the guard checks its shape as well as its type. Without valid
  // roles no memberships are written here.
  if (isPeopleRoles(peopleRoles))
    updateMemberships(meetingId, { _peopleRoles: peopleRoles, communityId, mandatory, isPrivate });
  meeting.updateCounts();
  if (!isServer) return;

  meeting.updateQrCodeUrl();
  if (!skipCalendars) scheduleCalendarsUpdate(communityId);
  if (!isPrivate) createDefaultPoll({ communityId, meetingId });
  if (mandatory) makeMandatory({ communityId, meetingId });
  if (ceuCredit) setCeuCreditMark(meeting);
  if (isTradeShow) markToProcessTradeShows({ _id: meetingId });
  createForum(meeting);
  // A new meeting has no earlier state, hence the empty object; after an update the previous
  // values are passed in its place.
  followMeeting(meeting, {}, { isNew: true });
  meeting.parent()?.updateSearchCache({ searchCacheEntryId: meetingId });
}

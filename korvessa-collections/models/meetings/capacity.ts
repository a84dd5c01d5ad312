import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { _console } from "korvessa-utilities/common/console";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_ZEMLO_CAPACITIES_ALL } from "korvessa-utilities/constants/meetings";

const { THREE_HUNDRED, FIVE_HUNDRED } = MEETINGS_ZEMLO_CAPACITIES_ALL;

/** So many members of a meeting for three hundred are a reason to ask for more seats. */
const ENOUGH_MEMBERS = 270;

/** Shortly before the start the meeting at the video service stays as it is. */
const MINUTES_NEEDED = 30;

function isExpectedToGrow(meeting: Meeting): boolean {
  const { mandatory, isChildTradeShow, externalWebinar, startsAt, capacity = 0 } = meeting;
  if (mandatory || isChildTradeShow || !meeting.isMeeting() || capacity >= FIVE_HUNDRED) return false;
  if (externalWebinar?.licenseCapacity !== THREE_HUNDRED) return false;
  return moment(startsAt ?? 0).isAfter(moment().add(MINUTES_NEEDED, "minutes"));
}

/** The larger capacity that a group meeting with many members needs. The video service may refuse it. */
export function raiseCapacity(meeting: Meeting): void {
  if (!isServer || !isExpectedToGrow(meeting)) return;
  const { _id, communityId } = meeting;
  const members = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find({ meetingId: _id, communityId });
  if (members.count() < ENOUGH_MEMBERS) return;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  try {
    const $set = { capacity: FIVE_HUNDRED, _updatingZemloData: true };
    meetings.update({ _id, communityId }, { $set }, { isCapacityRaise: true });
    meetings.update(_id, { $set: { "externalWebinar.autoUpdated": true } }, { communityId, noHooks: true });
  } catch (error) {
    _console.error("Not possible to bump the meeting capacity", error);
  }
}

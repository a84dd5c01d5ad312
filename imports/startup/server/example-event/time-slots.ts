import { getCollection } from "korvessa-platform/collection/registry";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Local times, as on the event's clocks, with the length of one slot in minutes. */
const SLOTS = [
  { name: "Meetings", from: "09:00", until: "17:30", duration: 30 },
  { name: "Short meetings", from: "09:00", until: "17:45", duration: 15 },
] as const;

/** On each of its days the event has time for private meetings. */
export function writeTimeSlots(communityId: string, timeZone: string): void {
  for (const day of [0, 1, 2]) {
    const date = moment().tz(timeZone).add(day, "days").format("YYYY-MM-DD");
    const at = (time: string): Date => moment.tz(`${date} ${time}`, timeZone).toDate();
    for (const { from, until, ...slots } of SLOTS)
      getCollection(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS).insert({
        ...slots,
        communityId,
        startsAt: at(from),
        endsAt: at(until),
      });
  }
}

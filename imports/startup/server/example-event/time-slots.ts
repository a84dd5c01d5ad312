import { getCollection } from "korvessa-platform/collection/registry";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Local times, as on the event's clocks, with the length of one slot in minutes. */
const SLOTS = [
  { name: "Meetings", from: "09:00", until: "17:30", duration: 30 },
  { name: "Short meetings", from: "09:00", until: "17:45", duration: 15 },
] as const;

/** Where two or three can sit down. Those of an exhibitor are for its own staff and whom they meet. */
const TABLES = [
  { name: "Window table on the upper deck", capacity: 4 },
  { name: "Bench in the courtyard", capacity: 3 },
  { name: "Rainwell’s meeting table", capacity: 4, exhibitor: "Rainwell" },
] as const;

function writeTables(communityId: string): void {
  const { ORGANIZATIONS_PROFILES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;
  for (const { name, capacity, ...table } of TABLES) {
    const owner =
      "exhibitor" in table &&
      getCollection(ORGANIZATIONS_PROFILES).findOne({ communityId, name: table.exhibitor });
    getCollection(RESOURCES_LOCATIONS).insert({
      name,
      capacity,
      communityId,
      isReservable: true,
      ...(owner && { organizationsIds: [owner.organizationId] }),
    });
  }
}

/** On each of its days the event has time and places for private meetings. */
export function writeTimeSlots(communityId: string, timeZone: string): void {
  writeTables(communityId);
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

/*
 * Stores small timetables for three days in a row and checks with which session an agenda opens at
 * a given time. The range from presentSession goes to countBefore, and the number that comes back
 * is used as a position in the same list, sorted by start.
 */
import "korvessa-collections/collections";
import { countBefore } from "korvessa-collections/collections/meta/place-in-order";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { presentSession } from "korvessa-ui/components/meetings/present-session";
import { expect, test } from "vitest";

testStore();

/**
 * Each text holds the times in its first 11 characters and the name from the 13th on: "09:00-09:30
 * a" gives 09:00, 09:30 and "a".
 */
const DAYS = {
  fair: [
    "08:00-18:00 exhibition",
    "09:00-09:30 a",
    "09:00-09:30 A",
    "09:30-10:00 b",
    "09:30-10:00 B",
    "10:00-10:30 c",
    "11:00-11:30 d",
  ],
  workshops: ["09:00-12:30 morning", "13:30-17:00 afternoon", "19:00-21:00 dinner"],
  courses: ["09:00-17:00 course", "19:00-21:00 dinner"],
  breaks: ["09:00-17:00 course", "10:30-10:45 coffee", "12:00-13:00 lunch", "15:00-15:15 tea"],
  congress: ["15:00-15:15 a", "15:15-15:30 b", "15:30-17:00 symposium", "15:45-16:00 c", "16:00-16:15 d"],
};
const at = (time: string, day = 4) => new Date(`2027-05-0${day}T${time}Z`);

const meetings = getCollection("meetings");
/**
 * Rows are stored and searched under the same padded id, so each timetable is an event of its own.
 */
const idOf = (kind: string) => kind.padEnd(17, "a");
for (const [kind, sessions] of Object.entries(DAYS))
  for (const day of [3, 4, 5])
    for (const session of sessions) {
      const [start = "", end = ""] = session.slice(0, 11).split("-");
      const name = `${day} ${session.slice(12)}`;
      const times = { startsAt: at(start, day), _endsAt: at(end, day) };
      meetings.table.insert({ _id: `${kind} ${name}`, communityId: idOf(kind), name, ...times });
    }

// The long sessions are the hard cases. At 10:10 the fair opens with c although the exhibition
// runs until 18:00, yet at 17:30, when nothing else is on, with the exhibition. At 22:00 the
// courses of day 4 are over, so the course of day 5 is expected.
test.each([
  ["fair", 4, "08:30", "4 exhibition"],
  ["fair", 4, "10:10", "4 c"],
  ["fair", 4, "10:45", "4 d"],
  ["workshops", 4, "11:45", "4 morning"],
  ["workshops", 4, "16:05", "4 afternoon"],
  ["courses", 4, "08:30", "4 course"],
  ["courses", 4, "15:00", "4 course"],
  ["courses", 4, "18:00", "4 dinner"],
  ["courses", 4, "22:00", "5 course"],
  ["breaks", 4, "16:00", "4 course"],
  ["congress", 4, "16:05", "4 symposium"],
  ["fair", 5, "17:30", "5 exhibition"],
] as const)("an event of %s opens on day %i, %s, at %s", (kind, day, time, expected) => {
  const communityId = idOf(kind);
  const { field, condition, value } = presentSession(at(time, day));
  const list = { communityId, sortBy: [{ field: "startsAt", order: 1 as const }] };
  const read = (terms: object) =>
    meetings.findBy("search", { communityId, ...terms }, { disablePermissionCheck: true });
  const before = countBefore(
    { ...list, findWithinRange: [{ field, [condition]: value }] },
    { find: (terms) => read(terms).documents(), count: (terms) => read(terms).count() },
  );
  // For the fair at 08:30 the position must be 7: the seven sessions of day 3 take 0 to 6, and the
  // exhibition is the first of day 4.
  expect(read(list).documents()[before]).toMatchObject({ name: expected });
});

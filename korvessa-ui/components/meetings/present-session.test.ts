import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { presentSession } from "korvessa-ui/components/meetings/present-session";
import { expect, test } from "vitest";

testStore();

const communityId = "aaaaaaaaaaaaaaaaa";
const at = (time: string) => new Date(`2027-05-04T${time}Z`);

const meetings = getCollection("meetings");
for (const [name, start, end, duration] of [
  ["exhibition", "08:00", "18:00", 600],
  ["workshop", "09:00", "13:00", 240],
  ["ended", "10:00", "11:00", 60],
  ["talk", "11:30", "12:30", 60],
  ["afternoon's workshop", "14:00", "17:30", 210],
  ["evening", "19:00", "20:00", 60],
] as const)
  meetings.table.insert({ _id: name, communityId, name, startsAt: at(start), _endsAt: at(end), duration });

test.each([
  // Beside an exhibition that has just opened, too.
  ["the whole agenda", false, "09:30", "workshop"],
  ["the whole agenda", false, "12:00", "talk"],
  ["a member's own agenda", true, "12:00", "workshop"],
  // Where there are only workshops, people look for their room.
  ["the whole agenda", false, "14:10", "afternoon's workshop"],
])("beside workshops of half a day %s (own: %s) opens at %s at what is on", (_, isOwn, time, expected) => {
  const { field, condition, value, within } = presentSession(isOwn, at(time));
  const findWithinRange = [{ field, [condition]: value }, ...within];
  const terms = { communityId, sortBy: [{ field: "startsAt", order: 1 as const }], findWithinRange };
  const [first] = meetings.findBy("search", terms, { disablePermissionCheck: true }).documents();
  expect(first).toMatchObject({ name: expected });
});

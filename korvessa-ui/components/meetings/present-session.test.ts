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
] as const)
  meetings.table.insert({ _id: name, communityId, name, startsAt: at(start), _endsAt: at(end), duration });

test.each([
  ["the whole agenda", false, "talk"],
  ["a member's own agenda", true, "workshop"],
])("at noon %s opens at what is on, beside a workshop of half a day", (_, isOwn, expected) => {
  const { field, condition, value, within } = presentSession(isOwn, at("12:00"));
  const findWithinRange = [{ field, [condition]: value }, within];
  const terms = { communityId, sortBy: [{ field: "startsAt", order: 1 as const }], findWithinRange };
  const [first] = meetings.findBy("search", terms, { disablePermissionCheck: true }).documents();
  expect(first).toMatchObject({ name: expected });
});

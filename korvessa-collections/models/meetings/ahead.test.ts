import { isAhead } from "korvessa-collections/models/meetings/ahead";
import { matches } from "korvessa-platform/documents/selector";
import { expect, test } from "vitest";

const at = (time: string) => new Date(`2030-05-01T${time}Z`);

test.each([
  ["ends later", { startsAt: at("09:00"), _endsAt: at("12:01") }, true],
  ["ends now", { startsAt: at("09:00"), _endsAt: at("12:00") }, false],
  ["has no date yet", {}, true],
  ["began within the hour and names no end", { startsAt: at("11:10"), hasStartTime: true }, true],
  ["began earlier and names no end", { startsAt: at("10:50") }, false],
  ["has no hour, on its day", { startsAt: at("00:00"), hasStartTime: false }, true],
  ["had no hour, the day before", { startsAt: new Date("2030-04-30T00:00Z"), hasStartTime: false }, false],
])("a meeting that %s is among the next ones, or not", (_, meeting, isNext) => {
  expect(matches(isAhead(at("12:00")), { _id: "meeting", ...meeting })).toBe(isNext);
});

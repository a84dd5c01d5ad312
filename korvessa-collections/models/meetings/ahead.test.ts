/*
 * Puts one question to two implementations: a meeting's hasEnded(0), which goes by the clock, and
 * the isAhead selector, which is handed its instant. Each row is a meeting seen at 12:00 UTC on
 * 2030-05-01, and the two must give opposite answers, so a change to one rule has to reach the
 * other.
 */
import "korvessa-collections/collections";
import { isAhead } from "korvessa-collections/models/meetings/ahead";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { matches } from "korvessa-platform/documents/selector";
import { expect, test, vi } from "vitest";

const at = (time: string) => new Date(`2030-05-01T${time}Z`);

test.each([
  ["ends later", { startsAt: at("09:00"), _endsAt: at("12:01") }, true],
  ["ended", { startsAt: at("09:00"), _endsAt: at("11:59") }, false],
  ["has no date yet", {}, true],
  ["began within the hour and names no end", { startsAt: at("11:10"), hasStartTime: true }, true],
  ["began earlier and names no end", { startsAt: at("10:50") }, false],
  ["has no hour, on its day", { startsAt: at("00:00"), hasStartTime: false }, true],
  ["had no hour, the day before", { startsAt: new Date("2030-04-30T00:00Z"), hasStartTime: false }, false],
])("a meeting that %s is over, or among the next ones", (_, meeting, isNext) => {
  // The selector below gets noon as an argument, so the real clock can return before it.
  vi.useFakeTimers({ toFake: ["Date"], now: at("12:00") });
  expect(new Meeting({ _id: "meeting", ...meeting }, { _name: "meetings" }).hasEnded(0)).toBe(!isNext);
  vi.useRealTimers();
  expect(matches(isAhead(at("12:00")), { _id: "meeting", ...meeting })).toBe(isNext);
});

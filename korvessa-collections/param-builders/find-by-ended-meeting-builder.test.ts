/*
 * Checks that an open query drops a session once its end has passed, though nothing is written to
 * the table. A faked clock moves on while an autorun rebuilds the query and records how many
 * sessions it finds.
 */
import { afterEach, expect, test, vi } from "vitest";
import * as meetings from "korvessa-collections/query-builders/meetings";
import { HERE, idOf } from "korvessa-collections/query-builders/query-cases";
import { Cache } from "korvessa-platform/cache/cache";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { queryFor } from "korvessa-utilities/lib/query-builder/query-set";

afterEach(() => {
  vi.useRealTimers();
});

test("a session leaves the open lists when it ends", () => {
  vi.useFakeTimers({ now: new Date("2026-05-01T10:00:40Z") });
  const table = new Cache().open(COLLECTIONS_NAMES.MEETINGS);
  const _endsAt = new Date("2026-05-01T10:02:00Z");
  table.insert({ _id: idOf("talk"), communityId: HERE, startsAt: new Date(0), _endsAt });
  const found: number[] = [];
  autorun(() => {
    const query = queryFor(meetings, "search")({ communityId: HERE, hideEndedMeetings: true });
    // A refused query is recorded as -1, so it cannot pass for an empty result.
    found.push(query ? table.find({ selector: query[0] }).length : -1);
  });
  for (let minute = 0; minute < 3; minute++) {
    vi.advanceTimersByTime(60_000);
    flush();
  }
  // The runs fall at 10:00:40, 10:01:40, 10:02:40 and 10:03:40, and the session ends at 10:02:00.
  expect(found).toEqual([1, 1, 0, 0]);
});

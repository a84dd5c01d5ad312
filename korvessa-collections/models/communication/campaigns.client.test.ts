/*
 * Checks in browser mode that runs and logs turn their stored times into the community's time
 * zone, and that a run not yet sent has no time to show.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import "korvessa-collections/collections";
import { expect, test } from "vitest";

test("the browser shows when a campaign went out and came by the community's clocks", () => {
  keepDocumentsIn(new Cache());
  const [communityId, _id, unsent] = [randomId(), randomId(), randomId()];
  // Rows go straight into the table, past the collection's own insert, so only the fields under
  // test are needed.
  getCollection("communities").table.insert({ _id: communityId, timeZone: "Europe/Berlin" });
  // Half past ten in the evening UTC is 00:30 on the next day in Berlin, two hours ahead in May,
  // so a missed conversion shows in the day as well as the hour.
  const time = new Date("2030-05-01T22:30Z");
  const runs = getCollection("communication-campaignRuns");
  const logs = getCollection("communication-campaignRunLogs");
  runs.table.insert({ _id, communityId, ranAt: time });
  runs.table.insert({ _id: unsent, communityId });
  logs.table.insert({ _id, communityId, completedAt: time });
  expect(runs.findOne(_id)?.ranAtInTimeZone?.format("D HH:mm")).toBe("2 00:30");
  expect(runs.findOne(unsent)?.ranAtInTimeZone).toBeUndefined();
  expect(logs.findOne(_id)?.completedAtInTimeZone?.format("D HH:mm")).toBe("2 00:30");
});

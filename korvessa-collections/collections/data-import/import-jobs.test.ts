/*
 * Checks that removing an import job takes its runs and their logs along, and that feeds are
 * activated together. Two feeds and one file upload share a community; the numbers of runs and
 * logs differ per job, so that a wrong removal shows.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { samplesByCollection } from "korvessa-schema/models/samples/all";
import { expect, test, vi } from "vitest";

const sampleOf = (name: string) => samplesByCollection[name]?.document;

test("an import goes with its runs and their logs; all feeds of a community are switched on together", () => {
  testStore();
  const log = vi.spyOn(console, "warn").mockReturnValue(undefined);
  const jobs = getCollection("import-jobs");
  const runs = getCollection("import-runs");
  const logs = getCollection("import-run-logs");
  const feed = {
    dataSource: "DataFeed",
    feedInfo: { name: "a", dataSource: "xml", active: false, personId: "p" },
  };
  // The fields are spread last: the two feeds replace "FileUpload", while the empty object leaves
  // the third job a file. Hence 2 jobs are activated below, not 3.
  const [first = "", second = "", file = ""] = [feed, feed, {}].map((fields) =>
    jobs.insert({ ...sampleOf("import-jobs"), dataSource: "FileUpload", ...fields }),
  );
  const runsIds = [first, first, second].map((importJobId) =>
    runs.insert({ ...sampleOf("import-runs"), importJobId }),
  );
  // The first job's runs have 2 and 1 logs, the second job's run has 1. Removing the first job
  // therefore takes 3 logs and leaves 1.
  for (const importRunId of [runsIds[0], runsIds[0], runsIds[1], runsIds[2]])
    logs.insert({ ...sampleOf("import-run-logs"), importRunId });

  const { communityId = "" } = jobs.findOne(file) ?? {};
  expect(jobs.activateAllDataFeeds(communityId)).toBe(2);
  expect(jobs.findOne(second)?.feedInfo).toMatchObject({ active: true, personId: null });

  jobs.remove(first);
  expect(runs.find({}).map(({ _id }) => _id)).toEqual([runsIds[2]]);
  expect(logs.find({}).count()).toBe(1);
  expect(logs.findByImportRunId({ importRunId: runsIds[2] ?? "" }).count()).toBe(1);
  expect(log).toHaveBeenCalledWith("[import-run-logs] Removed 3 Import Run Logs");
});

import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { describePlaces } from "imports/manage/import/places";
import { describeRow, reasonOf } from "imports/manage/import/report";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import type { CommandType } from "korvessa-vendor/commander";
import { groupBy, pick } from "korvessa-vendor/lodash";

const { COMPLETED, ERRORED, IMPORTING, QUEUED } = IMPORT_JOB_STATUS;

/** So many reasons are named; an import by hand names more. */
const SHOWN = 3;

/** Why rows of the last run have failed, each reason with the first of its rows. */
function describeFailures({ lastRunId: importRunId, communityId, lastRunSummary }: ImportJob): string[] {
  const count = lastRunSummary?.errorCount ?? 0;
  if (count === 0) return [];
  const failed = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS).find({
    importRunId,
    communityId,
    errored: true,
  });
  const reasons = Object.entries(groupBy(failed.fetch(), reasonOf));
  const lines = reasons
    .slice(0, SHOWN)
    .flatMap(([reason, rows]) => [
      `    ${rows.length} × ${reason}`,
      ...rows.slice(0, 1).map((row) => `  ${describeRow(row)}`),
    ]);
  const others = reasons.length - SHOWN;
  return [...lines, ...(others > 0 ? [`    and ${others} more reasons`] : [])];
}

const COUNTS = [
  ["addedCount", "added"],
  ["updatedCount", "updated"],
  ["removedCount", "removed"],
  ["errorCount", "failed"],
] as const;

/** What became of the last run: who leaves a feed alone for weeks learns here what did not come, and why. */
function describeRun(job: ImportJob): string[] {
  const { status, errorMessage, errorDetails, lastRunSummary } = job;
  if (status === ERRORED) return [`    ${(errorDetails ?? errorMessage ?? "").split("\n")[0]}`];
  // While it runs, the counts are those of the run before.
  if (status !== COMPLETED || !lastRunSummary) return [];
  const counts = COUNTS.map(([counter, how]) => `${lastRunSummary[counter] ?? 0} ${how}`);
  return [`    ${counts.join(", ")}`, ...describePlaces(job), ...describeFailures(job)];
}

function rhythmOf({ feedInfo, frequencyInMin, importSettings }: ImportJob): string {
  const { stopImportsAfter } = importSettings ?? {};
  if (!feedInfo?.active) return "switched off";
  if (stopImportsAfter && stopImportsAfter.getTime() < Date.now())
    return `ended on ${stopImportsAfter.toISOString()}`;
  return `every ${frequencyInMin ?? 60} minutes`;
}

function describe(job: ImportJob): string {
  const { feedInfo, status, lastRanAt, busyUntil } = job;
  const last = lastRanAt ? `, last on ${lastRanAt.toISOString()}` : "";
  const isBusy = status === IMPORTING && busyUntil && busyUntil.getTime() > Date.now();
  const state = isBusy
    ? `${status} (${feedInfo?.dataSource} is busy until ${busyUntil.toISOString()})`
    : status;
  return [`  ${feedInfo?.name}: ${rhythmOf(job)}, ${state}${last}`, ...describeRun(job)].join("\n");
}

type Options = Readonly<{ on?: string | true; off?: string; unlock?: string }>;

/** Nobody is signed in at a command line. */
const OPERATOR = "operator";

/** Has a feed that hangs imported anew. The state in which it was stays with the job. */
function unlock(job: Readonly<Pick<ImportJob, "feedInfo" | "status"> & { _id: string }>): void {
  const { _id, feedInfo, status: previousStatus } = job;
  const wasHanging = previousStatus === IMPORTING || previousStatus === ERRORED;
  if (!wasHanging) throw new Error(`"${feedInfo?.name}" does not hang: it is ${previousStatus}`);
  const state = pick(job, "lastRunSummary", "lastRanAt", "errorMessage", "errorDetails");
  const lastUnlock = { personId: OPERATOR, unlockedAt: new Date(), previousStatus, ...state };
  // The run that hung is not gone on with.
  const $unset = { importRunToUpdateId: "" };
  getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).update(_id, { $set: { status: QUEUED, lastUnlock }, $unset });
}

export function feeds(program: CommandType): void {
  program
    .command("feeds")
    .description("shows the outside systems from which the servers import by themselves, and switches them")
    .argument("<event>", "its slug, domain or id")
    .option("--on [feed]", "has it imported again and again; without a name, all of them")
    .option("--off <feed>", "leaves it alone")
    .option("--unlock <feed>", "frees one that hangs, to be imported anew")
    .action(async (named: string, options: Options) => {
      await openStoredData();
      const communityId = findEvent(named)._id;
      const scope = { communityId, dataSource: IMPORT_JOB_DATA_SOURCES.DATA_FEED };
      const jobs = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS);
      const find = (name: string) => {
        const found = jobs.findOne({ ...scope, "feedInfo.name": name });
        if (found) return found;
        const names = jobs.find(scope).map(({ feedInfo }) => `"${feedInfo?.name}"`);
        throw new Error(`The event has no feed "${name}", only: ${names.join(", ") || "none"}`);
      };
      const activate = (name: string, isActive: boolean) =>
        jobs.update(find(name)._id, { $set: { "feedInfo.active": isActive } });
      atomic(() => {
        if (options.on === true) jobs.activateAllDataFeeds(communityId);
        else if (options.on !== undefined) activate(options.on, true);
        if (options.off !== undefined) activate(options.off, false);
        if (options.unlock !== undefined) unlock(find(options.unlock));
      });
      const all = jobs.find(scope).fetch();
      console.log(all.length > 0 ? all.map(describe).join("\n") : "The event has no feeds.");
    });
}

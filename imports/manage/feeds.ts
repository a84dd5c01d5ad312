/*
 * Shows the data feeds of an event, switches them on or off, and frees one that hangs. The command
 * opens the stored data, finds the event, applies its options in a fixed order and then reads the
 * jobs again to print them. A job becomes a heading with rhythm and state, followed by what its
 * last run did and what is still open. Switching and unlocking merely write to the job; no import
 * runs here.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { findOpenMatters } from "imports/manage/import/open-matters";
import { describePlaces } from "imports/manage/import/places";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import type { CommandType } from "korvessa-vendor/commander";
import { pick } from "korvessa-vendor/lodash";

const { COMPLETED, ERRORED, IMPORTING, QUEUED } = IMPORT_JOB_STATUS;

type Job = ImportJob & Readonly<{ _id: string }>;

const COUNTS = [
  ["addedCount", "added"],
  ["updatedCount", "updated"],
  ["removedCount", "removed"],
] as const;

/** What became of the last run, and what is open: who leaves a feed alone for weeks learns here what did not come, and why. */
function describeRun(job: Job, event: Community): string[] {
  const { status, errorMessage, errorDetails, lastRunSummary } = job;
  const { failures, lines } = findOpenMatters(job, event);
  // An error can span several lines, of which the first is shown. Counts are left out, but the
  // open matters still follow.
  if (status === ERRORED) return [`    ${(errorDetails ?? errorMessage ?? "").split("\n")[0]}`, ...lines];
  // While it runs, the counts are those of the run before.
  if (status !== COMPLETED || !lastRunSummary) return [...lines];
  // A counter that is not set reads as 0: with addedCount 3 alone, the line begins "3 added, 0
  // updated, 0 removed".
  const counts = COUNTS.map(([counter, how]) => `${lastRunSummary[counter] ?? 0} ${how}`);
  return [`    ${[...counts, `${failures} failed`].join(", ")}`, ...describePlaces(job), ...lines];
}

function rhythmOf({ feedInfo, frequencyInMin, importSettings }: ImportJob): string {
  const { stopImportsAfter } = importSettings ?? {};
  // Being switched off comes first, so an end date that has passed is named just for feeds that
  // are still active.
  if (!feedInfo?.active) return "switched off";
  if (stopImportsAfter && stopImportsAfter.getTime() < Date.now())
    return `ended on ${stopImportsAfter.toISOString()}`;
  return `every ${frequencyInMin ?? 60} minutes`;
}

function describe(job: Job, event: Community): string {
  const { feedInfo, status, lastRanAt, busyUntil } = job;
  const last = lastRanAt ? `, last on ${lastRanAt.toISOString()}` : "";
  // A busyUntil that has passed no longer counts, and the plain status is shown, which can still
  // be that of a running import.
  const isBusy = status === IMPORTING && busyUntil && busyUntil.getTime() > Date.now();
  const state = isBusy
    ? `${status} (${feedInfo?.dataSource} is busy until ${busyUntil.toISOString()})`
    : status;
  return [`  ${feedInfo?.name}: ${rhythmOf(job)}, ${state}${last}`, ...describeRun(job, event)].join("\n");
}

type Options = Readonly<{ on?: string | true; off?: string; unlock?: string }>;

/** Nobody is signed in at a command line. */
const OPERATOR = "operator";

/** Has a feed that hangs imported anew. The state in which it was stays with the job. */
function unlock(job: Readonly<Pick<ImportJob, "feedInfo" | "status"> & { _id: string }>): void {
  const { _id, feedInfo, status: previousStatus } = job;
  // A failed run counts as hanging too. In another state, such as queued or completed, the feed is
  // refused and the job stays untouched.
  const wasHanging = previousStatus === IMPORTING || previousStatus === ERRORED;
  if (!wasHanging) throw new Error(`"${feedInfo?.name}" does not hang: it is ${previousStatus}`);
  // Copied before the update, so that the last run's summary and errors stay readable under
  // lastUnlock whatever the next run writes.
  const state = pick(job, "lastRunSummary", "lastRanAt", "errorMessage", "errorDetails");
  const lastUnlock = { personId: OPERATOR, unlockedAt: new Date(), previousStatus, ...state };
  // The run that hung is not gone on with.
  const $unset = { importRunToUpdateId: "" };
  // This queues the job but leaves feedInfo.active alone: a feed that is switched off is still off
  // after it.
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
      const event = findEvent(named);
      const communityId = event._id;
      const scope = { communityId, dataSource: IMPORT_JOB_DATA_SOURCES.DATA_FEED };
      const jobs = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS);
      const find = (name: string) => {
        // The scope keeps the search to data feeds of this event, so a job of another kind or
        // event is not found even if its name is the same.
        const found = jobs.findOne({ ...scope, "feedInfo.name": name });
        if (found) return found;
        const names = jobs.find(scope).map(({ feedInfo }) => `"${feedInfo?.name}"`);
        throw new Error(`The event has no feed "${name}", only: ${names.join(", ") || "none"}`);
      };
      const activate = (name: string, isActive: boolean) =>
        jobs.update(find(name)._id, { $set: { "feedInfo.active": isActive } });
      // The steps belong together: find throws at an unknown name, which for --off can happen when
      // --on has already been written.
      atomic(() => {
        // The option is true when --on comes without a name. As --off follows, "--on --off Agenda"
        // switches all of them on and then Agenda off.
        if (options.on === true) jobs.activateAllDataFeeds(communityId);
        else if (options.on !== undefined) activate(options.on, true);
        if (options.off !== undefined) activate(options.off, false);
        if (options.unlock !== undefined) unlock(find(options.unlock));
      });
      // Read after the changes, so that the answer shows the feeds as they are now.
      const all = jobs.find(scope).fetch();
      console.log(
        all.length > 0 ? all.map((job) => describe(job, event)).join("\n") : "The event has no feeds.",
      );
    });
}

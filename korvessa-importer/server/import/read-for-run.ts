import type { FetchResult } from "korvessa-importer/server/adapters/common/data-fetcher";
import { mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import { accessOf } from "korvessa-importer/server/import/feed-facts";
import { readRecords } from "korvessa-importer/server/import/read-records";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Job } from "korvessa-platform/jobs/job";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { attempt } from "korvessa-vendor/lodash";

const { COMMUNITIES, IMPORT_JOBS } = COLLECTIONS_NAMES;

/** In milliseconds: signatures and tokens may not outlast a longer pause, and who looks at the feed wants to know of it. */
const LONG = 60_000;
const LOOK_EVERY = 5000;

/** While a run has waited for a busy system, the feed has got other keys, or a further run has taken its place. */
export class OutdatedError extends Error {}

type Read = Readonly<{
  importJobId: string;
  runId: string;
  lastImportedAt: Date | undefined;
  signal: AbortSignal;
  /** As that of a job. */
  aside?: Job["aside"] | undefined;
}>;

/** Reads what a run is to import. While its system is busy, other jobs go on, and the feed says until when. */
export async function readForRun({
  importJobId,
  runId,
  lastImportedAt,
  signal,
  aside = (end) => end,
}: Read): Promise<FetchResult> {
  const jobs = getCollection(IMPORT_JOBS);
  const findFeed = () => {
    const job = jobs.findOne(importJobId);
    const community = getCollection(COMMUNITIES).findOne(job?.communityId);
    if (!job || !community) throw new ImporterError("Event Gone", "The event was removed");
    const feedInfo: ImportJob["feedInfo"] = job.feedInfo && { ...job.feedInfo, lastImportedAt };
    return { job: { ...job, feedInfo }, community, access: accessOf(job, community) };
  };
  const { access } = findFeed();
  const outdated = new AbortController();
  const look = (): void => {
    const now = attempt(findFeed);
    // A store that is away for a moment says nothing of the feed.
    if (now instanceof Error) return;
    if (now.job.lastRunId !== runId || now.access !== access) outdated.abort(new OutdatedError());
  };
  let longest = 0;
  const reader = {
    signal: AbortSignal.any([signal, outdated.signal]),
    access,
    aside: async (end: Promise<unknown>, until: Date): Promise<void> => {
      const pause = until.getTime() - Date.now();
      longest = Math.max(longest, pause);
      if (pause > LONG) jobs.update(importJobId, { $set: { busyUntil: until } });
      const looking = setInterval(look, LOOK_EVERY);
      await aside(end).finally(() => clearInterval(looking));
    },
  };
  const read = async (): Promise<FetchResult> => {
    const { job, community } = findFeed();
    try {
      return await readRecords(job, community, { reader });
    } catch (error) {
      throw outdated.signal.aborted ? outdated.signal.reason : error;
    }
  };
  try {
    return await read();
  } catch (error) {
    if (reader.signal.aborted || longest <= LONG || mayHaveDoneNothing(error)) throw error;
    // What was signed or granted before the pause is no longer good.
    return await read();
  }
}

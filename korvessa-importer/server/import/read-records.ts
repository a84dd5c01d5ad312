import type Community from "korvessa-collections/models/communities/community";
import { getIntegrationByKey } from "korvessa-importer/constants/feed-data-source";
import { fetched, type FetchResult } from "korvessa-importer/server/adapters/common/data-fetcher";
import { patiently, type Reader } from "korvessa-importer/server/adapters/common/patience";
import readCsvFile from "korvessa-importer/server/adapters/csv/csv-adapter";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { memberOf } from "korvessa-utilities/common/operation";
import { DATA_MODEL_NAMES, IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
import { omitBy } from "korvessa-vendor/lodash";

/** Clocks differ, and changes come while a run begins. */
const MARGIN = 60 * 60_000;

/**
 * The time since which a feed is asked for changes; nothing when it is asked for everything. That holds for people
 * alone: a booking changes no session, and sessions and organisations are few.
 */
export function afterDateOf({
  dataModelName,
  feedInfo,
}: Pick<ImportJob, "dataModelName" | "feedInfo">): Date | null | undefined {
  if (memberOf(feedInfo?.dataFeedSettings, "ignoreLastImportedDate") === true) return null;
  const last = dataModelName === DATA_MODEL_NAMES.PEOPLE ? feedInfo?.lastImportedAt : undefined;
  return last && new Date(last.getTime() - MARGIN);
}

type Options = Readonly<{
  /** Only a few records, to be looked at. */
  isTest?: boolean;
  reader?: Reader;
}>;

/** Without what only fills gaps: a column that a record does not have says nothing. */
const withoutGaps = ({ isGap, ...result }: FetchResult): FetchResult => ({
  ...result,
  jsonArray: isGap
    ? result.jsonArray.map((record) => omitBy(record, (value, column) => value === null && isGap(column)))
    : result.jsonArray,
});

/** What a job's file or outside system holds; of a feed, what has changed since the last import. */
export async function readRecords(
  job: ImportJob & Readonly<{ _id: string }>,
  community: Community,
  { isTest = false, reader = { signal: new AbortController().signal } }: Options = {},
): Promise<FetchResult> {
  if (job.dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD) return fetched(await readCsvFile(job));
  const { feedInfo, dataModelName } = job;
  const fetch = getIntegrationByKey(feedInfo?.dataSource ?? "")?.dataFetchers[dataModelName];
  if (!fetch)
    throw new ImporterError("No Adapter", `Nothing here reads ${dataModelName} from ${feedInfo?.dataSource}`);
  return withoutGaps(
    await patiently(reader, () => fetch(decryptAll(job), community, afterDateOf(job), { isTest })),
  );
}

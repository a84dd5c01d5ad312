/*
 * Tells which rows of a people list take the place of somebody already there, either after a run
 * from its logs or before one from the records alone. The first way reads what the import has
 * noted on its rows; the second builds a run in memory and asks the importer's own functions whom
 * each record would replace. Both describe a row in the same form and share one limit on how many
 * are named.
 */
import { describeRow, shorten } from "imports/manage/import/report";
import type Community from "korvessa-collections/models/communities/community";
import { fateOf } from "korvessa-importer/server/import/criteria";
import { describeFormer, IN_PLACE_OF } from "korvessa-importer/server/import/import-record";
import { WENT } from "korvessa-importer/server/import/row-logs";
import { readList } from "korvessa-importer/server/import/read-list";
import { chooseSource } from "korvessa-importer/server/import/sources";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import { attempt } from "korvessa-vendor/lodash";

/** So many are named. */
const SHOWN = 10;

/**
 * Of 12 lines, 10 are passed on with a remainder of 2; of 3 lines, all with a remainder of -7.
 */
const shown = (lines: readonly string[]): readonly string[] =>
  shorten(lines.slice(0, SHOWN), lines.length - SHOWN);

/** Who has taken whose place in a run, and what went by it. */
export function describePlaces({ lastRunId: importRunId, communityId }: ImportJob): readonly string[] {
  const isChange = { $or: [{ removed: true }, { "messages.type": "trace" }] };
  const changed = { importRunId, communityId, errored: false, ...isChange };
  const logs = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS).find(changed).fetch();
  return shown(
    logs.flatMap((row) => {
      // A row that was taken out may show any message beginning with WENT, but one that stayed
      // only a message that also names a former holder.
      const told = (row.messages ?? []).find(
        ({ message }) => message.startsWith(WENT) && (row.removed || message.includes(`${IN_PLACE_OF}: `)),
      );
      // A row with neither part yields an empty list, which flatMap drops.
      const how = [...(row.removed ? ["taken out"] : []), ...(told ? [told.message.slice(WENT.length)] : [])];
      return how.length > 0 ? `${describeRow(row)} (${how.join("; ")})` : [];
    }),
  );
}

/** Who would take whose place, before anything is written. */
export async function hintAtPlaces(
  job: ImportJob & Readonly<{ _id: string }>,
  community: Community,
  records: readonly Fields[],
): Promise<readonly string[]> {
  const { communityId, dataModelName, fieldMappings, overwriteSettings, feedInfo } = job;
  const fields = Object.values(fieldMappings?.mappings ?? {}).flat();
  // Other models have no places to take, and without a filled field no record could be matched.
  if (dataModelName !== DATA_MODEL_NAMES.PEOPLE || !fields.some(Boolean)) return [];
  const feed = { communityId, "feedInfo.name": feedInfo?.name ?? "" };
  // The job of a preview has a fresh id, so a feed stored under the same name lends its own, under
  // which its earlier imports are known.
  const _id = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS).findOne(feed)?._id ?? job._id;
  // A preview refuses nothing.
  const importSettings = { ...job.importSettings, acceptsLosses: true };
  const run = {
    ...{ _id, importJobId: _id, communityId, fieldMappings, overwriteSettings, importSettings },
    performanceMetrics: [],
  };
  const { source } = chooseSource({ ...job, _id });
  const { context, read } = await readList({ run, job, source, community, records });
  const fate = fateOf(importSettings);
  const findFormer = (record: Fields): string => describeFormer(read(record), context);
  // attempt returns an error instead of throwing it, so one unreadable row does not end the
  // preview.
  const places = records.flatMap((record) => {
    // A row that cannot be read brings nobody.
    const former = fate(record) === "import" ? attempt(findFormer, record) : "";
    const row = describeRow({ inputRow: record }, fieldMappings?.mappings);
    return former instanceof Error || former === "" ? [] : `${row} (${IN_PLACE_OF}: ${former})`;
  });
  // One string holds the heading and its rows, because the caller puts a blank line between hints.
  return places.length > 0 ? [["Who would take somebody's place:", ...shown(places)].join("\n")] : [];
}

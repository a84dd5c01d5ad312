import type Community from "korvessa-collections/models/communities/community";
import { FEED_DATA_SOURCE_NAMES_CONFIG } from "korvessa-importer/constants/feed-data-source";
import { ImportContext, type Imported } from "korvessa-importer/server/import/context";
import { type Entries, entriesOf } from "korvessa-importer/server/import/entries";
import { type Model, MODELS } from "korvessa-importer/server/import/import-record";
import { Known } from "korvessa-importer/server/import/known";
import { idColumnsIn } from "korvessa-importer/server/import/mappings";
import { type Row, rowReader } from "korvessa-importer/server/import/row";
import { Sheet } from "korvessa-importer/server/import/sheet";
import { isWhole, type Run } from "korvessa-importer/server/import/whole-runs";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";

/** A list as its run knows it before the first row is imported. */
export type RunList = Entries &
  Readonly<{
    run: Run;
    model: Model;
    context: ImportContext;
    /** Reads a record by the settings of the run. Throws where a cell holds what its field cannot. */
    read: (record: Fields) => Row;
  }>;

/** Of two columns of ids nobody could say by which one a row is meant. */
function requireOneId(mappings: Readonly<Fields>, collectionName: Imported): void {
  const columns = idColumnsIn(mappings, collectionName);
  if (columns.length > 1)
    throw new ImporterError(
      "Two Ids",
      `The columns "${columns.join('" and "')}" both fill the id. Leave one of them out, as in --map "${columns[0]}=".`,
    );
}

function readerOf(
  { importSettings = {}, fieldMappings, runFeedInfo }: Run,
  community: Community,
  collectionName: Imported,
): (record: Fields) => Row {
  const system = runFeedInfo && FEED_DATA_SOURCE_NAMES_CONFIG[runFeedInfo.dataSource];
  return rowReader({
    communityId: community._id,
    collectionName,
    mappings: fieldMappings?.mappings ?? {},
    dateTimeFormat: importSettings.dateTimeFormat ?? system?.dateTimeFormat,
    timeZone: importSettings.timeZone ?? community.timeZone,
  });
}

type Reading = Readonly<{
  run: Run;
  job: Pick<ImportJob, "dataModelName" | "dataSource" | "feedInfo">;
  /** The list to which the records belong. */
  source: string;
  community: Community;
  records: readonly Fields[];
}>;

/** Reads the records of a run, and says what each of them is there for. */
export async function readList({ run, job, source, community, records }: Reading): Promise<RunList> {
  const model = MODELS[job.dataModelName];
  if (!model) throw new ImporterError("Unknown Data", `${job.dataModelName} cannot be imported`);
  const { collectionName, kind } = model;
  requireOneId(run.fieldMappings?.mappings ?? {}, collectionName);
  const entries = entriesOf(records, run, model, job.dataSource === IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD);
  const read = readerOf(run, community, collectionName);
  const sheet = await Sheet.read([...entries.staying, ...entries.going], {
    read,
    kind,
    collectionName,
    isWhole: isWhole(run, job),
  });
  const context = new ImportContext({
    community,
    kind,
    source,
    collectionName,
    overwrite: run.overwriteSettings?.settings,
    campaignTemplateId: run.importSettings?.campaignTemplateId,
    sheet,
    known: Known.of({ community, kind, source }, sheet),
  });
  return { ...entries, run, model, context, read: (record) => sheet.rowOf(record) ?? read(record) };
}

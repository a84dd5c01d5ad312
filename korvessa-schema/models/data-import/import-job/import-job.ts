import { exceptOnPhones } from "korvessa-schema/models/data-import/common/except-on-phones";
import fieldMappingsSchema from "korvessa-schema/models/data-import/common/field-mappings";
import importSettingsSchema from "korvessa-schema/models/data-import/common/import-settings";
import lastUnlockSchema from "korvessa-schema/models/data-import/common/last-unlock";
import overwriteSettingsSchema from "korvessa-schema/models/data-import/common/overwrite-settings";
import runSummarySchema from "korvessa-schema/models/data-import/common/run-summary";
import feedInfoSchema from "korvessa-schema/models/data-import/import-job/feed-info";
import fileInfoSchema from "korvessa-schema/models/data-import/import-job/file-info";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { text } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import {
  DATA_MODEL_NAMES,
  IMPORT_JOB_DATA_SOURCES,
  IMPORT_JOB_STATUS,
} from "korvessa-utilities/constants/data-import";
import { valuesOf } from "korvessa-utilities/constants/table";

/** Brings data of one kind into a community, once or again and again. */
const importJobSchema = schema(
  {
    dataSource: { type: String, allowedValues: valuesOf(IMPORT_JOB_DATA_SOURCES) },
    dataModelName: { type: String, allowedValues: valuesOf(DATA_MODEL_NAMES) },
    status: { type: String, allowedValues: valuesOf(IMPORT_JOB_STATUS) },
    lastRunId: text,
    /** The run that the next execution goes on with. */
    importRunToUpdateId: text,
    errorMessage: text,
    errorDetails: text,
    lastRanAt: { type: Date, optional: true },
    /** While a feed is imported: its outside system serves no earlier. */
    busyUntil: { type: Date, optional: true },
    /** The process that has the job in hand. */
    containerId: text,
    ...exceptOnPhones({
      fileInfo: { type: fileInfoSchema, optional: true },
      feedInfo: { type: feedInfoSchema, optional: true },
      fieldMappings: { type: fieldMappingsSchema, optional: true },
      overwriteSettings: { type: overwriteSettingsSchema, optional: true },
      importSettings: { type: importSettingsSchema, optional: true },
      lastRunSummary: { type: runSummarySchema, optional: true },
      lastUnlock: { type: lastUnlockSchema, optional: true },
      frequencyInMin: { type: Number, optional: true },
      /** What its command has said besides the rows: it is not said again of the next file of the list. */
      told: { type: Array, optional: true },
      "told.$": String,
    }),
  },
  "administrators",
)
  .extend(hasOne("person", { optional: true }))
  .extend(communityOwned())
  .extend(timestamps);

export type ImportJob = DocumentOf<typeof importJobSchema>;

export default importJobSchema;

import fieldMappingsSchema from "korvessa-schema/models/data-import/common/field-mappings";
import { usedImportSettingsSchema } from "korvessa-schema/models/data-import/common/import-settings";
import overwriteSettingsSchema from "korvessa-schema/models/data-import/common/overwrite-settings";
import runSummarySchema from "korvessa-schema/models/data-import/common/run-summary";
import feedInfoSchema from "korvessa-schema/models/data-import/import-job/feed-info";
import performanceMetricSchema from "korvessa-schema/models/data-import/import-run/performance-metric";
import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { date } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";

const summary = { type: runSummarySchema, optional: true } as const;

/** One execution of an import job, with the settings that it had then. */
const importRunSchema = schema(
  {
    importJobId: Id,
    personId: { type: String, optional: true },
    /** What the feed gave, as JSON. */
    dataFeedJsonContent: { type: String, optional: true },
    ranAt: date,
    completedAt: date,
    completedFeedDataAt: date,
    runFeedInfo: { type: feedInfoSchema, optional: true },
    fieldMappings: { type: fieldMappingsSchema, optional: true },
    overwriteSettings: { type: overwriteSettingsSchema, optional: true },
    importSettings: { type: usedImportSettingsSchema, optional: true },
    campaignId: { ...Id, optional: true },
    runSummary: summary,
    /** A run that was interrupted goes on in a further execution, which is counted by itself too. */
    singleExecutionSummary: summary,
    performanceMetrics: Array,
    "performanceMetrics.$": performanceMetricSchema,
    /** For whom and for what the list has no row any more, by some of their names. */
    missing: { type: Array, optional: true },
    "missing.$": String,
    missingCount: { type: Integer, optional: true },
    lastJsonContentIdx: { type: Integer, optional: true },
  },
  "administrators",
)
  .extend(communityOwned())
  .extend(timestamps);

export type ImportRun = DocumentOf<typeof importRunSchema>;

export default importRunSchema;

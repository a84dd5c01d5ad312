/*
 * Builds example records for the four data import collections, each paired with the schema it
 * belongs to and an update in MongoDB's modifier syntax. The records form a chain by id: a job
 * names its last run, a run names its job, and log rows and image downloads name their run.
 * Calling sample only bundles schema, document and modifier, so loading this module neither
 * validates nor stores anything. The job and the run share the same feed and counts objects.
 */
import importJobSchema from "korvessa-schema/models/data-import/import-job/import-job";
import importRunImageDownloadSchema from "korvessa-schema/models/data-import/import-run-image-download/import-run-image-download";
import importRunLogSchema from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import importRunSchema from "korvessa-schema/models/data-import/import-run/import-run";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Used as the job's lastRunSummary and as the run's runSummary by reference, not as a copy. An
 * in-place change through one sample would therefore show up in the other.
 */
const counts = {
  pendingCount: 0,
  addedCount: 12,
  updatedCount: 3,
  removedCount: 0,
  ignoredCount: 1,
  errorCount: 0,
  imagesCount: 2,
};
/**
 * The const assertion keeps literal types such as true for active, where a plain object would
 * widen them to boolean and string. It also makes the properties readonly for the compiler, but it
 * does not freeze the object at run time.
 */
const feed = {
  name: "Registrations",
  dataSource: "aptify",
  active: true,
  dataFeedSettings: { baseUrl: "https://members.example.com", username: "reader" },
} as const;

/**
 * Dotted paths in the modifiers change one nested field and leave its siblings alone:
 * "feedInfo.active" becomes false while the feed's name and dataFeedSettings stay. In the run,
 * $inc takes runSummary.addedCount from 12 to 13. The log's $push appends a second message after
 * the first. The image download gets its fileId in the same $set that turns downloaded to true, so
 * the two change together.
 */
export const dataImport: Samples = {
  [COLLECTIONS_NAMES.IMPORT_JOBS]: sample(
    importJobSchema,
    {
      dataSource: "DataFeed",
      dataModelName: "People",
      status: "completed",
      lastRunId: OTHER_ID,
      feedInfo: feed,
      fieldMappings: { mappings: { FirstName: "firstName" } },
      lastRunSummary: counts,
      frequencyInMin: 60,
      communityId: ID,
      ...STAMPS,
    },
    { $set: { "feedInfo.active": false, "feedInfo.personId": null, status: "queued" } },
  ),
  [COLLECTIONS_NAMES.IMPORT_RUNS]: sample(
    importRunSchema,
    {
      importJobId: OTHER_ID,
      ranAt: STAMPS.createdAt,
      runFeedInfo: feed,
      importSettings: { stopImportsAfter: new Date("2020-01-01T00:00Z") },
      runSummary: counts,
      performanceMetrics: [{ description: "fetch", duration: 1200 }],
      communityId: ID,
      ...STAMPS,
    },
    { $inc: { "runSummary.addedCount": 1 }, $set: { completedAt: STAMPS.updatedAt } },
  ),
  [COLLECTIONS_NAMES.IMPORT_RUN_LOGS]: sample(
    importRunLogSchema,
    {
      importRunId: OTHER_ID,
      inputRow: { "First Name": "Ada" },
      inputRowRaw: " Ada;Lovelace",
      messages: [{ type: "info", message: "Found by e-mail address" }],
      errored: false,
      updated: true,
      ignored: false,
      added: false,
      removed: false,
      communityId: ID,
    },
    { $push: { messages: { type: "error", message: "The picture is missing" } } },
  ),
  [COLLECTIONS_NAMES.IMPORT_RUN_IMAGE_DOWNLOADS]: sample(
    importRunImageDownloadSchema,
    {
      importRunId: OTHER_ID,
      imageUrl: "https://members.example.com/ada.jpg",
      downloaded: false,
      communityId: ID,
    },
    { $set: { downloaded: true, fileId: ID } },
  ),
};

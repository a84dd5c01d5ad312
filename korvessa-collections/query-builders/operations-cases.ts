/*
 * Lists, for each collection, some documents and the queries to try on them, as data for a test to
 * run. A find gives the name of a query without its "by", the parameters, and the names of the
 * documents expected in that order, or false where no list is expected. The differing updatedAt
 * days make the order visible: latest, of day 2, comes before old, of day 1. Several queries
 * expect false for {}, so that leaving out a parameter such as importRunId, jobsIds or taskId does
 * not pass for a wish to see everything.
 */
import * as importJobs from "korvessa-collections/query-builders/data-import/import-jobs";
import * as imageDownloads from "korvessa-collections/query-builders/data-import/import-run-image-downloads";
import * as importRunLogs from "korvessa-collections/query-builders/data-import/import-run-logs";
import * as files from "korvessa-collections/query-builders/files";
import * as filters from "korvessa-collections/query-builders/filters";
import * as scores from "korvessa-collections/query-builders/games/scores";
import * as images from "korvessa-collections/query-builders/images";
import * as jobsResults from "korvessa-collections/query-builders/jobs-results";
import * as metrics from "korvessa-collections/query-builders/metrics";
import * as removedItems from "korvessa-collections/query-builders/offline/removed-items";
import { HERE, type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import * as taskCompletions from "korvessa-collections/query-builders/task-completions";
import { termsQueries } from "korvessa-collections/query-builders/terms";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Each id is made once and used in both documents and parameters, so that the two match. Editor
 * and guest are roles of the files: asking for editor without guest leaves slides, since film has
 * both and open has neither. Without guest alone, open passes too. Ada and bob are profiles,
 * people or jobs, depending on the collection. For the scores, more than 4 points keeps 9 and 5
 * and drops 1, and vote precedes scan because it changed later, not because it has more points.
 */
const [editor, guest, ada, bob] = [idOf("editor"), idOf("guest"), idOf("ada"), idOf("bob")];

/** Files, images, imports, jobs, scores and what else the system keeps about its work. */
export const operationsCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.IMPORT_JOBS,
    queries: importJobs,
    documents: { old: { updatedAt: day(1) }, latest: { updatedAt: day(2) } },
    finds: [
      ["community", {}, ["latest", "old"]],
      ["id", { id: idOf("old") }, ["old"]],
      ["ids", { ids: [idOf("latest")] }, ["latest"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.IMPORT_RUN_IMAGE_DOWNLOADS,
    queries: imageDownloads,
    documents: { one: { importRunId: "a" }, two: { importRunId: "a" }, other: { importRunId: "b" } },
    finds: [
      ["importRunId", { importRunId: "a" }, ["one", "two"]],
      ["importRunId", { importRunId: "a", limit: 1, skip: 1 }, ["two"]],
      ["importRunId", {}, false],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.IMPORT_RUN_LOGS,
    queries: importRunLogs,
    documents: {
      failed: { importRunId: "a", errored: true },
      fresh: { importRunId: "a", added: true },
      other: { importRunId: "b", errored: true },
    },
    finds: [
      ["logType", { importRunId: "a", logType: "error" }, ["failed"]],
      ["logType", { importRunId: "a", logType: "added" }, ["fresh"]],
      ["logType", { importRunId: "a", logType: "warning" }, false],
      ["logType", { importRunId: "a" }, false],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.FILES,
    queries: files,
    documents: {
      slides: { type: "FILE_UPLOADED", rolesIds: [editor], createdAt: day(2), updatedAt: day(3) },
      film: { type: "VIDEO_UPLOADED", rolesIds: [editor, guest], createdAt: day(1), updatedAt: day(2) },
      open: { type: "FILE_UPLOADED", createdAt: day(3), updatedAt: day(1) },
      gone: { removedAt: day(3) },
    },
    finds: [
      ["community", {}, ["slides", "film", "open"]],
      ["community", { canRolesIds: [editor], cannotRolesIds: [guest] }, ["slides"]],
      ["community", { cannotRolesIds: [guest] }, ["slides", "open"]],
      ["community", { matchNothing: true, canRolesIds: [editor] }, []],
      ["id", { id: idOf("film") }, ["film"]],
      ["id", { id: idOf("film"), cannotRolesIds: [guest] }, []],
      ["id", { id: idOf("gone") }, []],
      ["ids", { ids: [idOf("slides"), idOf("film"), idOf("gone")] }, ["film", "slides"]],
      ["ids", { ids: [idOf("slides"), idOf("film")], type: "VIDEO_UPLOADED" }, ["film"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.FILTERS,
    queries: filters,
    documents: { guests: { target: "people" }, talks: { target: "meetings" } },
    finds: [
      ["filterTarget", { filterTarget: "people" }, ["guests"]],
      ["filterTarget", {}, ["guests", "talks"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.GAMES_SCORES,
    queries: scores,
    documents: {
      scan: { profileId: ada, points: 5, updatedAt: day(1) },
      vote: { profileId: ada, points: 9, updatedAt: day(2) },
      chat: { profileId: bob, points: 1, updatedAt: day(3) },
    },
    finds: [
      ["profileId", { profileId: ada }, ["vote", "scan"]],
      ["profileId", { profileId: { $ne: ada } }, false],
      ["search", { searchBy: [{ field: "points", value: 4, comparator: "$gt" }] }, ["vote", "scan"]],
      // A filter on the community itself narrows too.
      ["search", { searchBy: [{ field: "communityId", value: idOf("eLsewhere"), comparator: "$eq" }] }, []],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.IMAGES,
    queries: images,
    documents: { hall: { updatedAt: day(1) }, stage: { updatedAt: day(2) } },
    finds: [
      ["community", { fields: { caption: 1 } }, ["stage", "hall"]],
      ["community", { fields: { $where: 1 } }, false],
      ["id", { id: idOf("hall") }, ["hall"]],
      ["ids", { ids: [idOf("hall")] }, ["hall"]],
      ["ids", { ids: [] }, ["hall", "stage"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.JOBS_RESULTS,
    queries: jobsResults,
    documents: {
      done: { jobId: ada, type: "EXPORT", updatedAt: day(1) },
      latest: { jobId: bob, type: "EXPORT", updatedAt: day(2) },
      other: { jobId: guest, type: "COPY", updatedAt: day(3) },
    },
    finds: [
      ["jobsIds", { jobsIds: [ada, guest] }, ["done", "other"]],
      ["jobsIds", {}, false],
      ["jobsType", { type: "EXPORT" }, ["latest", "done"]],
      ["jobsType", { types: ["EXPORT", "COPY"], limit: 1 }, ["other"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.METRICS,
    queries: metrics,
    documents: {
      visits: { type: "visits", scopedData: [{ scope: "lobby" }, { scope: "hall" }], updatedAt: day(1) },
      scans: { type: "scans", scopedData: [{ scope: "hall" }], updatedAt: day(2) },
    },
    finds: [
      ["search", { scope: "lobby" }, ["visits"]],
      ["search", { type: "scans", scope: "hall" }, ["scans"]],
      ["community", {}, ["scans", "visits"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS,
    queries: removedItems,
    documents: {
      early: { accountId: HERE, personId: ada, createdAt: day(1) },
      late: { accountId: HERE, personId: ada, createdAt: day(3) },
      shared: { accountId: HERE, createdAt: day(3) },
    },
    finds: [
      ["accountId", { accountId: HERE, createdAt: day(1) }, ["late", "shared"]],
      ["communityId", { createdAt: day(2), excludePresent: ["personId"] }, ["shared"]],
      ["communityId", { createdAt: day(2), excludePresent: ["communityId"] }, []],
      ["communityId", {}, false],
      ["personId", { personId: ada, createdAt: day(1) }, ["late"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.TASK_COMPLETIONS,
    queries: taskCompletions,
    documents: { invite: { taskId: "invite" }, publish: { taskId: "publish" } },
    finds: [
      ["taskId", { taskId: "invite" }, ["invite"]],
      ["taskId", {}, false],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.TERMS,
    queries: termsQueries,
    documents: {
      own: { key: "agenda", value: "Programme", updatedAt: day(2) },
      common: { key: "agenda", value: "Agenda", updatedAt: day(1), communityId: null },
    },
    finds: [
      ["search", {}, ["own", "common"]],
      [
        "search",
        { searchBy: [{ field: "value", value: "a", comparator: "$regex", disjunctive: true }] },
        ["own", "common"],
      ],
      ["search", { findWithinRange: [{ field: "updatedAt", gt: day(1), disjunctive: true }] }, ["own"]],
    ],
  },
];

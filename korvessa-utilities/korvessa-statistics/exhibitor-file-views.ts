/*
 * Defines three figures about files downloaded from an exhibitor's page: the total, the unique
 * views and a table by file. They share one event type and the fields in `common`, and take their
 * queries from the helpers for files. The query and `computeData` of a figure have to fit
 * together, since the second reads what the first asked for.
 */
import { SystemEventType } from "korvessa-utilities/constants/system-events";
import {
  bucketsOf,
  computeFileDetails,
  countsFound,
  queryFileDetails,
  queryFiles,
} from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import { createStatistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import {
  STATISTICS_COMPONENT_TYPES,
  STATISTICS_GROUP,
  STATISTICS_SOURCE,
  STATISTICS_TYPES,
} from "korvessa-utilities/constants/statistics";
import { get, sumBy } from "korvessa-vendor/lodash";

const type = SystemEventType.FILE_DOWNLOADED;

const common = {
  group: STATISTICS_GROUP.EXHIBITORS.key,
  icon: "fas fa-file-alt",
  source: STATISTICS_SOURCE.ELASTIC_SEARCH,
} as const;

/**
 * `countsFound` supplies the component type and `computeData`, which `createStatistic` requires
 * and `common` lacks.
 */
export const DocumentTotalViews = createStatistic({
  ...common,
  type: STATISTICS_TYPES.DOCUMENT_TOTAL_VIEWS,
  title: "File/Document Total Views",
  helpText: "Total number of files/documents downloaded from the exhibitor's page",
  ...countsFound,
  query: queryFiles({ type, excludeStaffs: false }),
});

export const DocumentViewDetails = createStatistic({
  ...common,
  type: STATISTICS_TYPES.DOCUMENT_VIEWS_DETAILS,
  title: "Document Details",
  componentType: STATISTICS_COMPONENT_TYPES.TABLE,
  config: {
    columns: [
      { key: "fileName", label: "File/Document Title" },
      { key: "totalViews", label: "File/Document Total Views" },
      { key: "uniqueViews", label: "File/Document Unique Views" },
    ],
  },
  query: queryFileDetails(type),
  computeData: computeFileDetails,
});

export const DocumentUniqueViews = createStatistic({
  ...common,
  type: STATISTICS_TYPES.DOCUMENT_UNIQUE_VIEWS,
  title: "File/Document Unique Views",
  helpText:
    "Documents downloaded of the exhibitor’s page. Do not count multiple downloads by the same user and excluding booth staff visiting their own booth",
  componentType: STATISTICS_COMPONENT_TYPES.ABSOLUTE,
  query: queryFiles({ type, unique: true }),
  // Adds up the unique views of each file, so a person counted for two files counts twice: buckets
  // of 3 and 2 give 5. A bucket without the value adds 0.
  computeData: (answer) =>
    sumBy(bucketsOf(answer, "files"), (bucket) => Number(get(bucket, "uniqueViews.value", 0))),
});

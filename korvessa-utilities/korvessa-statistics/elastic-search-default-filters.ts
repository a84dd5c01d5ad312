import type { SystemEventType } from "korvessa-utilities/constants/system-events";
import type { Bounds, Clause, Search, SearchAnswer } from "korvessa-utilities/korvessa-statistics/search";
import type {
  SearchOptions,
  StatisticsFilter,
} from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { SYSTEM_EVENT_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { STATISTICS_COMPONENT_TYPES, STATISTICS_SOURCE } from "korvessa-utilities/constants/statistics";
import type { ValueOf } from "korvessa-utilities/constants/table";
import { get } from "korvessa-vendor/lodash";

type EventType = ValueOf<typeof SystemEventType>;

/** More files than an event has; the engine wants to be told a number. */
const MOST_FILES = 10_000;

/** Up to so many the engine counts exactly. */
const COUNTED_EXACTLY = 40_000;

/** The engine keeps each text a second time as a whole, by which it can be grouped. */
const whole = (field: string): string => `${field}.keyword`;

export const different = (field: string) => ({
  cardinality: { field: whole(field), precision_threshold: COUNTED_EXACTLY },
});

export function getRangeFilterDate({
  startDate,
  endDate,
  dateFieldName,
}: Readonly<{
  startDate?: Date | undefined;
  endDate?: Date | undefined;
  dateFieldName: string;
}>): Clause[] {
  if (!startDate && !endDate) return [];
  const bounds: Bounds = { ...(startDate && { gte: startDate }), ...(endDate && { lte: endDate }) };
  return [{ range: { [dateFieldName]: bounds } }];
}

/** What holds for all that is counted of a community. */
export const elasticSearchDefaultFilters = ({
  communityId,
  labelId,
  startDate,
  endDate,
}: Pick<StatisticsFilter, "communityId" | "labelId"> & Partial<StatisticsFilter>): Clause[] => [
  { match: { communityId } },
  ...(labelId ? [{ match: { labelsIds: labelId } }] : []),
  ...getRangeFilterDate({ startDate, endDate, dateFieldName: "eventDate" }),
];

/** An event belongs to the organisation on whose page it happened, and to those that present the meeting there. */
const ofOrganization = (organizationId: string): Clause => ({
  bool: { should: [{ match: { organizationId } }, { match: { organizationIds: organizationId } }] },
});

const eventQuery = (
  { organizationId, ...filter }: StatisticsFilter,
  type: EventType,
  excludeStaffs: boolean,
): Clause => ({
  bool: {
    must: [
      ...elasticSearchDefaultFilters(filter),
      { match: { type } },
      ...(organizationId ? [ofOrganization(organizationId)] : []),
    ],
    ...(excludeStaffs && { must_not: [{ match: { isStaff: true } }] }),
  },
});

/** What others than its own staff have done at a booth, or at any. */
export const exhibitorQueryFilter = ({ type, ...filter }: StatisticsFilter & Readonly<{ type: EventType }>) =>
  eventQuery(filter, type, true);

type SearchQuery = (filter: StatisticsFilter, options?: SearchOptions) => Search;

/** Asks for what has been done with files; with `unique` also by how many people, for each file. */
export const queryFiles =
  ({
    type,
    excludeStaffs = true,
    unique = false,
  }: Readonly<{ type: EventType; excludeStaffs?: boolean; unique?: boolean }>): SearchQuery =>
  (filter) => [
    { index: SYSTEM_EVENT_ES_INDEX_NAME },
    {
      size: 0,
      query: eventQuery(filter, type, excludeStaffs),
      ...(unique && {
        aggs: {
          files: {
            terms: { field: whole("fileId"), size: MOST_FILES },
            aggs: { uniqueViews: different("personEventId") },
          },
        },
      }),
    },
  ];

/** Asks for the files with their names. */
export const queryFileDetails =
  (type: EventType): SearchQuery =>
  (filter) => [
    { index: SYSTEM_EVENT_ES_INDEX_NAME },
    {
      size: 0,
      query: eventQuery(filter, type, false),
      aggs: {
        files: {
          terms: { field: whole("fileId"), size: MOST_FILES },
          aggs: {
            uniqueViews: different("personEventId"),
            latest: { top_hits: { size: 1, sort: [{ eventDate: "desc" }], _source: ["fileName"] } },
          },
        },
      },
    },
  ];

/** How many documents an answer is about. */
export const countOf = (answer: SearchAnswer | undefined): number =>
  Number(get(answer, "hits.total.value", 0));

/** The part of a definition that makes a figure of the number of found documents. */
export const countsFound = {
  source: STATISTICS_SOURCE.ELASTIC_SEARCH,
  componentType: STATISTICS_COMPONENT_TYPES.ABSOLUTE,
  computeData: countOf,
} as const;

export function bucketsOf(answer: SearchAnswer | undefined, name: string): readonly unknown[] {
  const buckets: unknown = get(answer, ["aggregations", name, "buckets"]);
  return Array.isArray(buckets) ? buckets : [];
}

export type FileRow = Readonly<{ fileName: string; totalViews: number; uniqueViews: number }>;

export const computeFileDetails = (answer: SearchAnswer | undefined): FileRow[] =>
  bucketsOf(answer, "files").map((bucket) => ({
    fileName: String(get(bucket, "latest.hits.hits[0]._source.fileName", "")),
    totalViews: Number(get(bucket, "doc_count", 0)),
    uniqueViews: Number(get(bucket, "uniqueViews.value", 0)),
  }));

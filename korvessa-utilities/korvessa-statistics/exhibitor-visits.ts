/*
 * Defines two daily charts of booth visits, one of page views and one of different visitors. Both
 * search the page views that carry an organisation and group them by day under `visitsByDay`,
 * passing on the time zone from the options. The chart of visitors adds an aggregation inside each
 * day. `computeData` then turns the days into points and has to name the same aggregations as the
 * query.
 */
import { SystemEventType } from "korvessa-utilities/constants/system-events";
import { eachDay, toPoints } from "korvessa-utilities/korvessa-statistics/by-day";
import {
  different,
  exhibitorQueryFilter,
} from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import type { Aggregations, Search } from "korvessa-utilities/korvessa-statistics/search";
import {
  createStatistic,
  type SearchOptions,
  type StatisticsFilter,
} from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { SYSTEM_EVENT_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import {
  STATISTICS_COMPONENT_TYPES,
  STATISTICS_CONTEXT,
  STATISTICS_GROUP,
  STATISTICS_SOURCE,
  STATISTICS_SUB_CONTEXTS,
  STATISTICS_TYPES,
} from "korvessa-utilities/constants/statistics";

/** Whoever looks at a page of an organisation is at its booth. */
const visits =
  (aggs?: Aggregations) =>
  (filter: StatisticsFilter, options: SearchOptions): Search => [
    { index: SYSTEM_EVENT_ES_INDEX_NAME },
    {
      size: 0,
      query: {
        bool: {
          must: [
            exhibitorQueryFilter({ ...filter, type: SystemEventType.PAGE_VIEW }),
            { exists: { field: "organizationId" } },
          ],
        },
      },
      aggs: { visitsByDay: eachDay("eventDate", options, aggs) },
    },
  ];

const common = {
  context: STATISTICS_CONTEXT.BOOTH_VISITS.key,
  group: STATISTICS_GROUP.EXHIBITORS.key,
  source: STATISTICS_SOURCE.ELASTIC_SEARCH,
  componentType: STATISTICS_COMPONENT_TYPES.CHART,
} as const;

export const BoothTotalVisits = createStatistic({
  ...common,
  type: STATISTICS_TYPES.BOOTH_TOTAL_VISITS_BY_DAY,
  subContext: STATISTICS_SUB_CONTEXTS.TOTAL.key,
  title: "Booth Visits",
  query: visits(),
  // `doc_count` is the number of page views in a day's bucket, so one person who looks at three
  // pages counts three times.
  computeData: (answer) => toPoints(answer, "visitsByDay", "doc_count"),
});

export const BoothUniqueVisits = createStatistic({
  ...common,
  type: STATISTICS_TYPES.BOOTH_UNIQUE_VISITS_BY_DAY,
  subContext: STATISTICS_SUB_CONTEXTS.UNIQUE.key,
  title: "Booth Visitors",
  query: visits({ visitors: different("personEventId") }),
  // People are counted anew for each day: someone who comes on two days is in both points, so the
  // sum of the points is not the number of different visitors.
  computeData: (answer) => toPoints(answer, "visitsByDay", "visitors.value"),
});

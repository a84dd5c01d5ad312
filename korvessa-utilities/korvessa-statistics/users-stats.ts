/*
 * Defines three figures about users: how many there are, how many signed in during the period, and
 * the running total of those by day. The first goes by `createdAt` and the other two by
 * `firstRegisteredAt`, through the shared query of `whoSignedIn`. Only community, label and dates
 * are picked from the filter, so an exhibitor in it has no effect.
 */
import { eachDay, toPoints } from "korvessa-utilities/korvessa-statistics/by-day";
import {
  countsFound,
  elasticSearchDefaultFilters,
  getRangeFilterDate,
} from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import type { Clause } from "korvessa-utilities/korvessa-statistics/search";
import {
  createStatistic,
  type StatisticsFilter,
} from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { USERS_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import {
  STATISTICS_COMPONENT_TYPES,
  STATISTICS_CONTEXT,
  STATISTICS_GROUP,
  STATISTICS_SOURCE,
  STATISTICS_SUB_CONTEXTS,
  STATISTICS_TYPES,
} from "korvessa-utilities/constants/statistics";

export const TotalUsersStat = createStatistic({
  ...countsFound,
  group: STATISTICS_GROUP.EVENT.key,
  type: STATISTICS_TYPES.TOTAL_USERS,
  title: "Total Users",
  icon: "far fa-user",
  // No `startDate` is passed on, so users created before the period count too.
  query: ({ communityId, labelId, endDate }) => [
    { index: USERS_ES_INDEX_NAME },
    {
      size: 0,
      query: {
        bool: {
          must: [
            ...elasticSearchDefaultFilters({ communityId, labelId }),
            ...getRangeFilterDate({ endDate, dateFieldName: "createdAt" }),
          ],
        },
      },
    },
  ],
});

/**
 * Keeps the count and the chart on the same set of users.
 */
const whoSignedIn = ({ communityId, labelId, startDate, endDate }: StatisticsFilter): Clause => ({
  bool: {
    must: [
      ...elasticSearchDefaultFilters({ communityId, labelId }),
      ...getRangeFilterDate({ startDate, endDate, dateFieldName: "firstRegisteredAt" }),
    ],
  },
});

export const SignInUsersStat = createStatistic({
  ...countsFound,
  group: STATISTICS_GROUP.EVENT.key,
  type: STATISTICS_TYPES.SIGN_IN_USERS,
  title: "Signed in Users",
  icon: "far fa-sign-in",
  query: (filter) => [{ index: USERS_ES_INDEX_NAME }, { size: 0, query: whoSignedIn(filter) }],
});

export const CumulativeSignInUsersStat = createStatistic({
  group: STATISTICS_GROUP.EVENT.key,
  source: STATISTICS_SOURCE.ELASTIC_SEARCH,
  type: STATISTICS_TYPES.CUMULATIVE_SIGN_IN_USERS,
  context: STATISTICS_CONTEXT.TOTAL_RESPONDED.key,
  subContext: STATISTICS_SUB_CONTEXTS.TOTAL.key,
  title: "Total Responded",
  componentType: STATISTICS_COMPONENT_TYPES.CHART,
  // The sum runs over the day buckets of this query, which hold only the sign-ins of the period,
  // so it starts from nothing: days with 3, 0 and 2 give 3, 3 and 5.
  query: (filter, options) => [
    { index: USERS_ES_INDEX_NAME },
    {
      size: 0,
      query: whoSignedIn(filter),
      aggs: {
        cumulativeSignInByDay: eachDay("firstRegisteredAt", options, {
          cumulative: { cumulative_sum: { buckets_path: "_count" } },
        }),
      },
    },
  ],
  // Both names have to repeat the ones in the query.
  computeData: (answer) => toPoints(answer, "cumulativeSignInByDay", "cumulative.value"),
});

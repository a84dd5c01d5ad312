import { eachDay, toPoints } from "korvessa-utilities/korvessa-statistics/by-day";
import {
  countOf,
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

const common = {
  group: STATISTICS_GROUP.EVENT.key,
  source: STATISTICS_SOURCE.ELASTIC_SEARCH,
} as const;

export const TotalUsersStat = createStatistic({
  ...common,
  type: STATISTICS_TYPES.TOTAL_USERS,
  title: "Total Users",
  icon: "far fa-user",
  componentType: STATISTICS_COMPONENT_TYPES.ABSOLUTE,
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
  computeData: countOf,
});

const whoSignedIn = ({ communityId, labelId, startDate, endDate }: StatisticsFilter): Clause => ({
  bool: {
    must: [
      ...elasticSearchDefaultFilters({ communityId, labelId }),
      ...getRangeFilterDate({ startDate, endDate, dateFieldName: "firstRegisteredAt" }),
    ],
  },
});

export const SignInUsersStat = createStatistic({
  ...common,
  type: STATISTICS_TYPES.SIGN_IN_USERS,
  title: "Signed in Users",
  icon: "far fa-sign-in",
  componentType: STATISTICS_COMPONENT_TYPES.ABSOLUTE,
  query: (filter) => [{ index: USERS_ES_INDEX_NAME }, { size: 0, query: whoSignedIn(filter) }],
  computeData: countOf,
});

export const CumulativeSignInUsersStat = createStatistic({
  ...common,
  type: STATISTICS_TYPES.CUMULATIVE_SIGN_IN_USERS,
  context: STATISTICS_CONTEXT.TOTAL_RESPONDED.key,
  subContext: STATISTICS_SUB_CONTEXTS.TOTAL.key,
  title: "Total Responded",
  componentType: STATISTICS_COMPONENT_TYPES.CHART,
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
  computeData: (answer) => toPoints(answer, "cumulativeSignInByDay", "cumulative.value"),
});

/*
 * Defines the figure for how many different people asked for information at a booth, by
 * aggregating the request events over the person and reading that one number back.
 */
import { SystemEventType } from "korvessa-utilities/constants/system-events";
import {
  different,
  exhibitorQueryFilter,
} from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import { createStatistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { SYSTEM_EVENT_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import {
  STATISTICS_COMPONENT_TYPES,
  STATISTICS_GROUP,
  STATISTICS_SOURCE,
  STATISTICS_TYPES,
} from "korvessa-utilities/constants/statistics";
import { get } from "korvessa-vendor/lodash";

export const Leads = createStatistic({
  type: STATISTICS_TYPES.LEADS_REQUEST_INFO_TOTAL,
  group: STATISTICS_GROUP.EXHIBITORS.key,
  source: STATISTICS_SOURCE.ELASTIC_SEARCH,
  componentType: STATISTICS_COMPONENT_TYPES.ABSOLUTE,
  title: "Leads",
  helpText: 'All unique booth visitors who clicked on the button "Request information"',
  icon: "far fa-play-circle",
  // `visitors` is the name that `computeData` reads, so both have to change together. Three clicks
  // by one person make one lead.
  query: (filter) => [
    { index: SYSTEM_EVENT_ES_INDEX_NAME },
    {
      size: 0,
      query: exhibitorQueryFilter({ ...filter, type: SystemEventType.REQUEST_INFO }),
      aggs: { visitors: different("personEventId") },
    },
  ],
  // Without an answer, or without the aggregation in it, the figure is 0.
  computeData: (answer) => Number(get(answer, "aggregations.visitors.value", 0)),
});

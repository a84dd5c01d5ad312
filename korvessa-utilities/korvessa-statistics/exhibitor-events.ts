/*
 * Builds the shared part of an exhibitor figure that is a plain count of one kind of system event;
 * the caller spreads it into its own definition and adds the type and title.
 */
import type { SystemEventType } from "korvessa-utilities/constants/system-events";
import {
  countsFound,
  exhibitorQueryFilter,
} from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import type { Search } from "korvessa-utilities/korvessa-statistics/search";
import type { StatisticsFilter } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { SYSTEM_EVENT_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { STATISTICS_GROUP } from "korvessa-utilities/constants/statistics";
import type { ValueOf } from "korvessa-utilities/constants/table";

/** The part of a definition that counts how often something was done at a booth. */
export const countsEvents = (type: ValueOf<typeof SystemEventType>) =>
  ({
    group: STATISTICS_GROUP.EXHIBITORS.key,
    ...countsFound,
    // `type` comes after the spread, so it wins over one in the filter. `size: 0` asks for no
    // documents, only the count.
    query: (filter: StatisticsFilter): Search => [
      { index: SYSTEM_EVENT_ES_INDEX_NAME },
      { size: 0, query: exhibitorQueryFilter({ ...filter, type }) },
    ],
  }) as const;

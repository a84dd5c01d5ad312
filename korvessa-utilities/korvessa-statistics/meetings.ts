/*
 * Defines three counts of private meetings whose queries differ only in the clauses they add to a
 * common one. The common query wants a private meeting with an end, and leaves out whatever was
 * removed or cancelled. The exhibitor is taken out of the filter before the default filters see it
 * and is matched against `organizationIds` instead; without one, no such clause is added. The
 * counting itself comes from `countsFound`.
 */
import {
  countsFound,
  elasticSearchDefaultFilters,
} from "korvessa-utilities/korvessa-statistics/elastic-search-default-filters";
import type { Search } from "korvessa-utilities/korvessa-statistics/search";
import {
  createStatistic,
  type StatisticsFilter,
} from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { MEETINGS_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { STATISTICS_GROUP, STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";

/** Private meetings that are to take place or have taken place. */
const privateMeetings =
  ({
    isMeetingAccepted = false,
    isOrganizationMeeting = false,
  }: Readonly<{ isMeetingAccepted?: boolean; isOrganizationMeeting?: boolean }> = {}) =>
  ({ organizationId, ...filter }: StatisticsFilter): Search => [
    { index: MEETINGS_ES_INDEX_NAME },
    {
      size: 0,
      query: {
        bool: {
          must: [
            ...elasticSearchDefaultFilters(filter),
            ...(organizationId ? [{ match: { organizationIds: organizationId } }] : []),
            ...(isOrganizationMeeting
              ? [{ exists: { field: "organizationIds.keyword" } }, { exists: { field: "staffIds" } }]
              : []),
            { match: { isPrivate: true } },
            { exists: { field: "endsAt" } },
            ...(isMeetingAccepted ? [{ range: { attendeesCount: { gt: 0 } } }] : []),
          ],
          must_not: [{ exists: { field: "removedAt" } }, { exists: { field: "canceledAt" } }],
        },
      },
    },
  ];

/**
 * Asks with both options off, so a meeting counts whatever its `attendeesCount` is.
 */
export const PrivateMeetingRequested = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.PRIVATE_MEETINGS_REQUESTED,
  group: STATISTICS_GROUP.EVENT.key,
  title: "Meetings Requested",
  icon: "far fa-question-circle",
  query: privateMeetings(),
});

/**
 * Counts as accepted what has at least one attendee: of meetings with 0, 1 and 2 in
 * `attendeesCount`, two count. The other clauses are those of the meetings requested.
 */
export const PrivateMeetingAccepted = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.PRIVATE_MEETINGS_ACCEPTED,
  group: STATISTICS_GROUP.EVENT.key,
  title: "Meetings Accepted",
  icon: "far fa-handshake-alt",
  query: privateMeetings({ isMeetingAccepted: true }),
});

/**
 * Wants both an organisation and staff on the meeting. Without an `organizationId` in the filter
 * it is not limited to one exhibitor.
 */
export const ExhibitorPrivateMeetings = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.EXHIBITOR_PRIVATE_MEETINGS,
  group: STATISTICS_GROUP.EXHIBITORS.key,
  title: "Private Meetings",
  helpText: "All private meetings completed for each member of the exhibitor’s organization",
  icon: "far fa-comment-alt-dots",
  query: privateMeetings({ isOrganizationMeeting: true }),
});

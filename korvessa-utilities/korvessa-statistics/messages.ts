/*
 * Defines four counts of messages from one query with two switches: private or public, and with or
 * without the need for an organisation. Each query skips the messages that begin a thread and
 * applies the default filters to what is left of the filter once the exhibitor is taken out. An
 * exhibitor, if given, is matched against `organizationIds`. `countsFound` turns the answer into
 * the figure.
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
import { MESSAGES_ES_INDEX_NAME } from "korvessa-utilities/constants/search-indexes";
import { STATISTICS_GROUP, STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";

/** What people have written; the message with which a thread begins by itself does not count. */
const messages =
  ({ isPrivate, isExhibitor = false }: Readonly<{ isPrivate: boolean; isExhibitor?: boolean }>) =>
  ({ organizationId, ...filter }: StatisticsFilter): Search => [
    { index: MESSAGES_ES_INDEX_NAME },
    {
      size: 0,
      query: {
        bool: {
          must: [
            ...elasticSearchDefaultFilters(filter),
            { match: { isPrivate } },
            { match: { isRoot: false } },
            ...(organizationId ? [{ match: { organizationIds: organizationId } }] : []),
            ...(isExhibitor ? [{ range: { organizationsCount: { gt: 0 } } }] : []),
          ],
        },
      },
    },
  ];

/**
 * Counts single messages, not threads: a thread with its root and four more messages adds 4.
 */
export const PublicConversations = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.PUBLIC_CONVERSATIONS,
  group: STATISTICS_GROUP.EVENT.key,
  title: "Public Conversations",
  icon: "far fa-comments-alt",
  query: messages({ isPrivate: false }),
});

/**
 * Messages that involve an organisation are included, so those in the exhibitors' private figure
 * count here too.
 */
export const PrivateMessagesSent = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.PRIVATE_MESSAGES_SENT,
  group: STATISTICS_GROUP.EVENT.key,
  title: "Private Messages Sent",
  icon: "far fa-comment-alt-dots",
  query: messages({ isPrivate: true }),
});

/**
 * `isExhibitor` asks for `organizationsCount` above 0, also when the filter names no exhibitor;
 * the figure then spans all organisations.
 */
export const ExhibitorPrivateMessages = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.EXHIBITOR_PRIVATE_MESSAGES,
  group: STATISTICS_GROUP.EXHIBITORS.key,
  title: "Private Messages",
  helpText:
    "The sum of all inbound messages sent to an exhibitor AND the outbound messages sent from an exhibitor",
  icon: "far fa-comment-alt-dots",
  query: messages({ isPrivate: true, isExhibitor: true }),
});

/**
 * Its query differs from that of the private figure only in `isPrivate`, so the two do not
 * overlap.
 */
export const ExhibitorChatMessages = createStatistic({
  ...countsFound,
  type: STATISTICS_TYPES.EXHIBITOR_CHAT_MESSAGES,
  group: STATISTICS_GROUP.EXHIBITORS.key,
  title: "Chat Messages",
  helpText:
    "The sum of all Group Chat Messages that have been posted to the exhibitor’s Group Chat on the exhibitor’s page AND during In-Booth Webinars launched from the exhibitor’s page.",
  icon: "far fa-comment-alt-dots",
  query: messages({ isPrivate: false, isExhibitor: true }),
});

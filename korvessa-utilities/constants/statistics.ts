/*
 * Names the figures that can be asked for and the ways to show, source, group and narrow them. The
 * entries are plain constants with no links between them: nothing here says which source or group
 * a figure has. Where an entry is an object, its `key` repeats its name in the table, so the two
 * must be changed together.
 */
import { selfNamed, table, type ValueOf } from "./table";

/** Every figure that can be asked for. */
export const STATISTICS_TYPES = selfNamed(
  "AUTOPLAY_TOTAL_STREAMED",
  "DOCUMENT_TOTAL_VIEWS",
  "DOCUMENT_VIEWS_DETAILS",
  "DOCUMENT_UNIQUE_VIEWS",
  "LEADS_REQUEST_INFO_TOTAL",
  "EXHIBITOR_CLICKS",
  "PRIVATE_MEETINGS_REQUESTED",
  "PRIVATE_MEETINGS_ACCEPTED",
  "EXHIBITOR_PRIVATE_MEETINGS",
  "PUBLIC_CONVERSATIONS",
  "PRIVATE_MESSAGES_SENT",
  "EXHIBITOR_PRIVATE_MESSAGES",
  "EXHIBITOR_CHAT_MESSAGES",
  "TOTAL_USERS",
  "SIGN_IN_USERS",
  "CUMULATIVE_SIGN_IN_USERS",
  "BOOTH_UNIQUE_VISITS_BY_DAY",
  "BOOTH_TOTAL_VISITS_BY_DAY",
);
export type StatisticsType = ValueOf<typeof STATISTICS_TYPES>;

/**
 * Each value equals its key, as `selfNamed` makes it: `TABLE` is "TABLE".
 */
export const STATISTICS_COMPONENT_TYPES = selfNamed("ABSOLUTE", "TABLE", "CHART");

/** What answers a figure: the search index or the document store. */
export const STATISTICS_SOURCE = selfNamed("ELASTIC_SEARCH", "MONGO_DB");

export const STATISTICS_GROUP = table({
  EVENT: { key: "EVENT", title: "Event" },
  EXHIBITORS: { key: "EXHIBITORS", title: "Exhibitors" },
  SESSIONS: { key: "SESSIONS", title: "Sessions" },
});

/** Tabs of the statistics dashboard. */
export const STATISTICS_CONTEXT = table({
  TOTAL_RESPONDED: { key: "TOTAL_RESPONDED", title: "Total Responded" },
  BOOTH_VISITS: { key: "BOOTH_VISITS", title: "Booth Visits" },
});

/** Choices within a tab. */
export const STATISTICS_SUB_CONTEXTS = table({
  TOTAL: { key: "TOTAL", title: "Total" },
  UNIQUE: { key: "UNIQUE", title: "Unique" },
});

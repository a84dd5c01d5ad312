import { table } from "../table";

/** The checks of a community's data that administrators can run; each counts what is wrong and repairs it. */
export const DIAGNOSTIC_JOB_NAMES = table({
  MISSING_SYSTEM_PAGES: "missing-system-pages",
  MISSING_FORUMS: "missing-forums",
  ORPHANED_WIDGET_CONFIGS: "orphaned-widget-configs",
  MEETING_COUNTS: "meeting-counts",
  SEARCH_CACHE: "search-cache",
});

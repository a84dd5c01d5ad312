/*
 * Defines the figure for clicks on an exhibitor's links, as a plain count of link events.
 */
import { SystemEventType } from "korvessa-utilities/constants/system-events";
import { countsEvents } from "korvessa-utilities/korvessa-statistics/exhibitor-events";
import { createStatistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";

/**
 * The event type goes only into the query; the `type` below names the figure, and
 * `createStatistic` checks it.
 */
export const LinkClicks = createStatistic({
  ...countsEvents(SystemEventType.LINK_CLICK),
  type: STATISTICS_TYPES.EXHIBITOR_CLICKS,
  title: "Link Clicks",
  helpText:
    "Sum of all Link Clicks of the exhibitor's page URL and agenda items associated with an exhibitor (Exhibitor Showcase), excluding the booth staff visiting their own booth.",
  icon: "far fa-mouse-alt",
});

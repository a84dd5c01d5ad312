import { SystemEventType } from "korvessa-utilities/constants/system-events";
import { countsEvents } from "korvessa-utilities/korvessa-statistics/exhibitor-events";
import { createStatistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";

export const Leads = createStatistic({
  ...countsEvents(SystemEventType.REQUEST_INFO),
  type: STATISTICS_TYPES.LEADS_REQUEST_INFO_TOTAL,
  title: "Leads",
  helpText: 'All unique booth visitors who clicked on the button "Request information"',
  icon: "far fa-play-circle",
});

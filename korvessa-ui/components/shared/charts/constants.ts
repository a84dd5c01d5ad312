import { table } from "korvessa-utilities/constants/table";

/** The charts of a poll's questions. */
export const CHART_TYPES = table({ CHART_TYPE_DOUGHNUT_2D: "doughnut2d", CHART_TYPE_BAR_2D: "bar2d" });

/** Those of dashboards: they scroll through many days. */
export const SCROLLING_TYPES = table({
  COLUMNS: "scrollColumn2d",
  LINE: "scrollline2d",
  COMBINED: "scrollcombi2d",
  STACKED: "scrollstackedcolumn2d",
});

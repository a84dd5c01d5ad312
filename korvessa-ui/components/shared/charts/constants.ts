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

/** Colours that can be told from each other, after that of the event. */
export const FURTHER_COLOURS = table(["#2f7ed8", "#8a4f9e", "#1f9e89", "#c7513c", "#7a8a2e", "#5d6d7e"]);

/** The colour in which a chart draws a point that has none of its own, for the legend beside it. */
export function usualColour(index: number): string {
  const place = index % (FURTHER_COLOURS.length + 1);
  return FURTHER_COLOURS[place - 1] ?? "var(--accent)";
}

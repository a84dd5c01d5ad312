import dates from "korvessa-utilities/common/dates";
import { table } from "korvessa-utilities/constants/table";
import { lazy } from "korvessa-vendor/react";

/** What all charts of figures have in common, in the words of the chart component. */
export const commonChartConfig = table({
  xAxisName: "Day",
  labelDisplay: "auto",
  formatNumber: "0",
  formatNumberScale: "0",
  numVisiblePlot: "21",
  showValues: "1",
  enableSmartLabels: "1",
  valuePosition: "ABOVE",
  setAdaptiveYMin: "1",
  scrollShowButtons: "1",
  scrollColor: "#FFF",
  scrollPadding: "6",
  scrollToEnd: "1",
});

export const dateChartFormat = table({
  usFormat: "MM/DD/YY",
  format: "DD/MM/YY",
  /** The first one as the search engine writes it. */
  usElasticSearch: "MM/dd/yy",
});

const EmptyState = lazy(() => import("korvessa-ui/components/shared/empty-state"));

/** Its component comes when it is first drawn. */
export const StatisticsEmptyState = (
  <EmptyState
    className="m-transparent m-full-height"
    icon="fal fa-chart-bar"
    title="No data yet"
    text="Usage statistics will begin when you launch"
  />
);

/** Seconds as minutes and seconds, with the hours before them if there are any. */
export const durationTransformer = (seconds: number): string | number =>
  seconds && dates.duration(seconds, "seconds").format("hh:mm:ss", { trim: false }).replace(/^00:/, "");

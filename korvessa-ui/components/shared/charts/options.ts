/*
 * Turns a chart's type, source and page colours into options for ECharts. toOptions lays down what
 * all charts share, then adds bars or a doughnut from data, or a row of days from dataset. The
 * settings in source.chart pass through read, so the builders need not care how a flag or number
 * was written. describe puts the same points into words. Nothing here keeps state or touches the
 * page; the look is handed in.
 */
import { CHART_TYPES, SCROLLING_TYPES } from "korvessa-ui/components/shared/charts/constants";
import type { ChartSettings, DataSource, Point, Series } from "korvessa-ui/components/shared/charts/source";
import type { EChartsOption } from "korvessa-vendor/echarts";

/** The colours and the font of the page around the chart. */
export type Look = Readonly<{ text: string; line: string; font: string; colours: readonly string[] }>;

type Reader = Readonly<{ isOn: (name: string) => boolean; text: (name: string) => string }>;

/** Settings come as texts, numbers or flags. */
const read = (settings: ChartSettings): Reader => ({
  // 1, "1", true and "true" mean on; anything else, a missing setting included, means off.
  isOn: (name) => ["1", "true"].includes(String(settings[name])),
  // A missing setting or a flag gives "", so callers can add their default with ||. A number 0
  // becomes the text "0", which counts as given: plotSpacePercent 0 makes a gap of "0%", not 20%.
  text: (name) => (["string", "number"].includes(typeof settings[name]) ? String(settings[name]) : ""),
});

/**
 * A missing or unreadable value counts as 0, and a text such as "12" as 12, so NaN does not reach
 * the chart or its description.
 */
const numberOf = ({ value }: Point): number => Number(value ?? 0) || 0;

/** A point has its own colour, else the next of the page's. */
const colourOf = (point: Point, index: number, { colours, text }: Look): string =>
  point.color ?? colours[index % colours.length] ?? text;

/**
 * The index picks the colour and starts over at the end of the palette: with seven colours, the
 * point at index 7 takes the first again.
 */
const toItems = (points: readonly Point[], look: Look) =>
  points.map((point, index) => ({
    name: point.label ?? "",
    value: numberOf(point),
    itemStyle: { color: colourOf(point, index, look) },
  }));

/** Bars from the left, each with its name; the first one on top. */
const bars = (data: readonly Point[], { isOn, text }: Reader, look: Look): EChartsOption => ({
  grid: { left: 0, right: 8, top: 0, bottom: 0, containLabel: isOn("showLabels") },
  xAxis: { type: "value", show: false, min: 0 },
  yAxis: {
    type: "category",
    inverse: true,
    data: data.map(({ label = "" }) => label),
    axisLine: { show: false },
    axisTick: { show: false },
    axisLabel: { show: isOn("showLabels"), color: look.text },
  },
  series: {
    type: "bar",
    data: toItems(data, look),
    barCategoryGap: `${text("plotSpacePercent") || 20}%`,
    itemStyle: { borderRadius: 3 },
    showBackground: true,
    backgroundStyle: { color: look.line, borderRadius: 3 },
    label: { show: isOn("showValues"), formatter: `{c}${text("numberSuffix")}` },
  },
});

/**
 * The setting moves only the inner edge of the ring. Names and the lines to them go on and off
 * together.
 */
const doughnut = (data: readonly Point[], { isOn, text }: Reader, look: Look): EChartsOption => ({
  series: {
    type: "pie",
    radius: [text("doughnutRadius") || "60%", "96%"],
    data: toItems(data, look),
    label: { show: isOn("showLabels"), color: look.text },
    labelLine: { show: isOn("showLabels") },
    emphasis: { scale: false },
  },
});

/**
 * An area is drawn as a line too; days adds the filling below it.
 */
const KINDS: Readonly<Record<string, "bar" | "line">> = { area: "line", line: "line", column: "bar" };
/**
 * Used for a series without renderAs. Types that are not listed fall back to columns.
 */
const USUAL_KIND: Readonly<Record<string, string>> = { [SCROLLING_TYPES.LINE]: "line" };

/** A row of days, of which some are seen at a time. */
function days(
  type: string,
  { dataset = [], categories = [] }: DataSource,
  { isOn, text }: Reader,
  look: Look,
): EChartsOption {
  // Groups of categories become one flat axis. Points have no day of their own and belong to the
  // label at the same index.
  const labels = categories.flatMap(({ category }) => category.map(({ label }) => label));
  // A missing or zero setting shows all days at once, and then nothing scrolls.
  const visible = Number(text("numVisiblePlot")) || labels.length;
  const isScrolling = labels.length > visible;
  // First and last index of the window, both included. Of 30 days with 7 visible, scrollToEnd
  // gives 23 to 29, otherwise 0 to 6. With fewer days than the window the start could be negative,
  // but the pair is used only when scrolling.
  const [from, until] = isOn("scrollToEnd") ? [labels.length - visible, labels.length - 1] : [0, visible - 1];
  const toSeries = ({ seriesName, renderAs, color, data }: Series, index: number) => {
    const kind = renderAs ?? USUAL_KIND[type] ?? "column";
    // A series is coloured like a point: its own colour first, else the palette's by its index.
    const colour = colourOf({ color }, index, look);
    return {
      type: KINDS[kind] ?? "bar",
      name: seriesName ?? "",
      data: data.map((point) => ({ value: numberOf(point), name: point.displayValue ?? "" })),
      itemStyle: { color: colour },
      lineStyle: { color: colour, width: 2 },
      ...(kind === "area" && { areaStyle: { color: colour, opacity: 0.2 } }),
      ...(type === SCROLLING_TYPES.STACKED && { stack: "all" }),
      label: {
        show: isOn("showValues"),
        position: "top",
        color: look.text,
        // The chart passes only the index, so the text is looked up in the series' own data;
        // without a displayValue the plain number is shown.
        formatter: (shown: Readonly<{ name?: string; value?: unknown; dataIndex?: number }>) =>
          data[shown.dataIndex ?? 0]?.displayValue ?? String(shown.value),
      },
    } as const;
  };
  const axisLine = { lineStyle: { color: look.line } };
  // Scrolling needs 64 below in place of 32, to make room for the slider. The legend shows only if
  // a series has a name, as it would be empty otherwise. The inside zoom is locked, so dragging
  // moves the window without changing how many days it holds.
  return {
    grid: { left: 8, right: 16, top: 36, bottom: isScrolling ? 64 : 32, containLabel: true },
    legend: { show: isOn("showLegend") && dataset.some(({ seriesName }) => seriesName), top: 0 },
    xAxis: {
      type: "category",
      data: labels,
      name: text("xAxisName"),
      nameLocation: "middle",
      nameGap: 28,
      nameTextStyle: { color: look.text },
      axisLabel: { color: look.text },
      axisLine,
    },
    yAxis: {
      type: "value",
      name: text("yAxisName"),
      nameTextStyle: { color: look.text, align: "left" },
      scale: isOn("setAdaptiveYMin"),
      minInterval: 1,
      axisLabel: { color: look.text },
      splitLine: axisLine,
    },
    ...(isScrolling && {
      dataZoom: [
        { type: "inside", startValue: from, endValue: until, zoomLock: true },
        {
          type: "slider",
          startValue: from,
          endValue: until,
          height: 18,
          bottom: 8,
          textStyle: { color: look.text },
        },
      ],
    }),
    series: dataset.map(toSeries),
  };
}

/** What the chart library draws for a chart of ours. */
export function toOptions(type: string, source: DataSource, look: Look): EChartsOption {
  const settings = read(source.chart ?? {});
  const { data = [] } = source;
  const suffix = settings.text("numberSuffix");
  // A condition that fails spreads nothing, so a type unknown here without a dataset gets only the
  // shared part. For a dataset the tooltip follows the axis and lists all series of a day.
  return {
    animationDuration: 300,
    textStyle: { fontFamily: look.font, color: look.text },
    tooltip: {
      trigger: source.dataset ? "axis" : "item",
      confine: true,
      // Tooltips carry the unit as well: 40 with the suffix "%" reads "40%".
      valueFormatter: (value) => `${String(value)}${suffix}`,
    },
    ...(type === CHART_TYPES.CHART_TYPE_BAR_2D && bars(data, settings, look)),
    ...(type === CHART_TYPES.CHART_TYPE_DOUGHNUT_2D && doughnut(data, settings, look)),
    ...(source.dataset && days(type, source, settings, look)),
  };
}

/** The same figures in words, for those who do not see the chart. */
export function describe({ data = [], dataset = [], categories = [] }: DataSource): string {
  const labels = categories.flatMap(({ category }) => category.map(({ label }) => label));
  // Points of a dataset take their name from the day at the same index, or an empty one if there
  // are more points than days.
  const points = [
    ...data,
    ...dataset.flatMap((series) => series.data.map((point, at) => ({ ...point, label: labels[at] ?? "" }))),
  ];
  // Two points give a text such as "Yes: 3, No: 5".
  return points.map((point) => `${point.label ?? ""}: ${numberOf(point)}`).join(", ");
}

import { omitFalsyValues } from "korvessa-utilities/common/objects";

type Figure = number | string | null | undefined;

export type Point = Readonly<{
  label?: string | undefined;
  value?: Figure;
  color?: string | null | undefined;
  /** Stands at the point in the place of the value. */
  displayValue?: string | undefined;
}>;

export type Series = Readonly<{
  seriesName?: string | undefined;
  renderAs?: string | undefined;
  color?: string | undefined;
  data: readonly Point[];
}>;

export type Categories = readonly Readonly<{ category: readonly Readonly<{ label: string }>[] }>[];

/** Flags are "1" and "0"; lengths and numbers may be texts. */
export type ChartSettings = Readonly<Record<string, unknown>>;

/** All that a chart is drawn from. */
export type DataSource = Readonly<{
  chart?: ChartSettings | undefined;
  data?: readonly Point[] | undefined;
  categories?: Categories | undefined;
  dataset?: readonly Series[] | undefined;
}>;

export type Given = DataSource &
  Readonly<{ dataSource?: DataSource | undefined; showPercentValues?: unknown; showLegend?: unknown }>;

/** How all charts begin. */
const BASE: ChartSettings = { labelColorFollowsPlot: "1" };

const flag = (value: unknown): string => (value === true || value === "1" || value === 1 ? "1" : "0");

/** What a page says of a chart, with further properties as its settings; a whole source stays as it is. */
export function toDataSource(
  { dataSource, data, categories, dataset, showPercentValues, showLegend }: Given,
  settings: ChartSettings,
): DataSource {
  if (dataSource) return dataSource;
  const flags = { showPercentValues: flag(showPercentValues), showLegend: flag(showLegend) };
  return omitFalsyValues({ chart: { ...BASE, ...settings, ...flags }, data, categories, dataset });
}

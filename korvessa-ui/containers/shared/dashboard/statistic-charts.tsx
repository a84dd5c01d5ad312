import { DashboardAreasChart } from "korvessa-ui/containers/shared/dashboard/charts";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import moment from "korvessa-utilities/common/dates";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";
import { commonChartConfig, dateChartFormat } from "korvessa-utilities/korvessa-statistics/utils";
import type { ReactNode } from "korvessa-vendor/react";

/** A figure of one day. Its date is the day's beginning where the event takes place, with the zone. */
type Point = Readonly<{ date: string | undefined; value: number }>;

/** Draws the values of a statistic. */
export type Renderer = (points?: readonly Point[]) => ReactNode;

const VISITS = { ...commonChartConfig, showLegend: true, yAxisName: "Booth Visits", showSum: 1 };

function Visits({ points }: Readonly<{ points: readonly Point[] }>) {
  const formatDate = useDateTimeFormatter();
  const labels = points.map(({ date }) =>
    formatDate(moment.parseZone(date), { showDate: true, dateFormat: dateChartFormat }),
  );
  const data = points.map(({ value }, at) => ({ label: labels[at], value, displayValue: String(value) }));
  const category = labels.map((label) => ({ label }));
  return (
    <DashboardAreasChart
      chart={VISITS}
      categories={points.length > 0 ? [{ category }] : []}
      dataset={[{ renderAs: "area", data }]}
    />
  );
}

const drawVisits: Renderer = (points = []) => <Visits points={points} />;

/** How each statistic is drawn that several dashboards show. */
export const STATISTICS_SHARED_CHARTS: Readonly<Record<string, Renderer>> = {
  [STATISTICS_TYPES.BOOTH_UNIQUE_VISITS_BY_DAY]: drawVisits,
  [STATISTICS_TYPES.BOOTH_TOTAL_VISITS_BY_DAY]: drawVisits,
};

/** Finds what draws a statistic. The table has to hold every type that is asked for. */
export const chartDrawer =
  (renderers: Readonly<Record<string, Renderer>> = STATISTICS_SHARED_CHARTS) =>
  (type: string) =>
  (points?: readonly Point[]): ReactNode => {
    const draw = renderers[type];
    if (!draw) throw new Error(`No chart is known for the statistic "${type}"`);
    return draw(points);
  };

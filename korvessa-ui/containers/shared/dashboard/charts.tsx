/*
 * Draws dashboard charts with a chart component that is imported lazily, showing `Delayed` until
 * it is there. Shared settings are merged with the caller's own, and the exported variants differ
 * just in the type they preset.
 */
import { SCROLLING_TYPES } from "korvessa-ui/components/shared/charts/constants";
import type { ChartSettings, DataSource } from "korvessa-ui/components/shared/charts/source";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { commonChartConfig } from "korvessa-utilities/korvessa-statistics/utils";
import { Suspense, useMemo } from "korvessa-vendor/react";

const Chart = lazyPart(() => import("korvessa-ui/components/shared/charts/chart"));

type Props = Pick<DataSource, "dataset" | "categories"> &
  Readonly<{
    type?: string | undefined;
    /** Settings in the place of those that all dashboards share. */
    chart?: ChartSettings | undefined;
    [name: string]: unknown;
  }>;

/** A chart of figures day by day, scrolled to the latest. */
export function DashboardBaseChart({ type = "", chart, dataset, ...rest }: Props) {
  // The later spread wins, so a setting in `chart` replaces the shared one of the same name. The
  // merged object stays the same while `chart` is the same object; one written inline by the
  // caller would be merged anew at each render.
  const settings = useMemo(() => ({ ...commonChartConfig, ...chart }), [chart]);
  return (
    <Suspense fallback={<Delayed />}>
      <Chart
        {...settings}
        renderAt="chart-container"
        width="100%"
        chart={settings}
        type={type}
        dataset={dataset}
        {...rest}
      />
    </Suspense>
  );
}

/**
 * The props come after the preset type, so a `type` given by the caller would win.
 */
const ofType = (type: string) => (props: Props) => <DashboardBaseChart type={type} {...props} />;

export const DashboardColumnChart = ofType(SCROLLING_TYPES.COLUMNS);
export const DashboardLineChart = ofType(SCROLLING_TYPES.LINE);
export const DashboardAreasChart = ofType(SCROLLING_TYPES.COMBINED);
export const DashboardStackedColumnChart = ofType(SCROLLING_TYPES.STACKED);

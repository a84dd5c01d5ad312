/*
 * Shows one statistic out of several as a chart, with two selects above it and an export button
 * below. The first select reports a context, or the type of a statistic without one; the second
 * reports a subcontext within it. Both keys live in this component's state and are joined to find
 * the statistic to draw, while the export sends the first key and the period.
 */
import { DashboardDownloadCsv } from "korvessa-ui/components/shared/dashboard-download-csv";
import type { Statistic } from "korvessa-ui/components/shared/dashboard/statistic";
import { StatsDashboardContextSelect } from "korvessa-ui/components/shared/dashboard/stats-dashboard-context-select";
import { StatsDashboardSubcontextSelect } from "korvessa-ui/components/shared/dashboard/stats-dashboard-subcontext-select";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { callExport } from "korvessa-ui/containers/shared/lists/call-export";
import type { AppDispatch } from "korvessa-ui/store-state";
import type { Moment } from "korvessa-utilities/common/dates";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { Suspense, useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props<Value> = Readonly<{
  statistics?: readonly Statistic[] | undefined;
  /** The values by the types of the statistics. */
  result?: Readonly<Record<string, Readonly<{ value?: Value }> | undefined>> | undefined;
  /**
   * Called in two steps, first with the type and then with its value, which is undefined when the
   * result has no entry for that type.
   */
  drawer: (type: string) => (value?: Value) => ReactNode;
  startDate: Moment;
  endDate: Moment;
  /** Whose figures they are, when they are not the whole event's. */
  organizationId?: string | undefined;
}>;

/**
 * Names a statistic in the same form as the joined choice: context "a" with subcontext "b" gives
 * "a_b", and type "c" without a context gives "c".
 */
const groupOf = ({ type, context, subContext }: Statistic): string =>
  context ? `${context}_${subContext ?? type}` : type;

/** One figure of a dashboard, which an administrator chooses, as a chart and as a table to take along. */
export function StatsDashboardChartStat<Value>({
  statistics = [],
  result = {},
  drawer,
  startDate,
  endDate,
  organizationId,
}: Props<Value>) {
  const [context, setContext] = useState<string>();
  const [subContext, setSubContext] = useState<string>();
  const dispatch: AppDispatch = useDispatch();
  if (statistics.length === 0) return null;

  // The filter drops an unset subcontext, so that a lone key "c" stays "c" and gets no trailing
  // underscore. On the first render there is no context yet, nothing matches, and the chart waits
  // until the selects have reported their first options.
  const chosen = context && [context, subContext].filter(Boolean).join("_");
  const shown = statistics.find((statistic) => groupOf(statistic) === chosen);
  // The type sent here is the first select's key. The dates are turned from moments into plain
  // Date objects.
  const exportTable = (): void => {
    // The call itself says of which community.
    callExport({
      dispatch,
      exportType: EXPORT_TYPES.STATISTICS.value,
      terms: { type: context, organizationId, startDate: startDate.toDate(), endDate: endDate.toDate() },
    });
  };
  return (
    <div className="dashboard-history-metrics">
      <div className="dashboard-history-metrics_header">
        <StatsDashboardContextSelect statistics={statistics} onChange={setContext} />
        <StatsDashboardSubcontextSelect statistics={statistics} context={context} onChange={setSubContext} />
      </div>
      <div className="dashboard-history-metrics_graph">
        {shown && (
          <Suspense fallback={<Delayed delayMs={1} />}>
            {drawer(shown.type)(result[shown.type]?.value)}
          </Suspense>
        )}
      </div>
      <div className="d-flex">
        <DashboardDownloadCsv onClick={exportTable} />
      </div>
    </div>
  );
}

/*
 * Offers the subcontexts of the chosen context as tabs and reports the chosen one. The tabs are
 * loaded on demand, and nothing is drawn for a context without subcontexts.
 */
import type { Statistic } from "korvessa-ui/components/shared/dashboard/statistic";
import { useFirstOption } from "korvessa-ui/components/shared/dashboard/use-first-option";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { STATISTICS_SUB_CONTEXTS } from "korvessa-utilities/constants/statistics";
import { uniq } from "korvessa-vendor/lodash";
import { Suspense } from "korvessa-vendor/react";

const Tabs = lazyPart(() => import("korvessa-ui/components/shared/kit/tabs"));

type Props = Readonly<{
  statistics: readonly Statistic[];
  context: string | undefined;
  onChange: (key: string | undefined) => void;
}>;

/** Chooses among the figures that belong together. */
export function StatsDashboardSubcontextSelect({ statistics, context, onChange }: Props) {
  // A statistic of another context, or without a subcontext, becomes an empty array, which flatMap
  // dissolves.
  const keys = uniq(
    statistics.flatMap((statistic) => (statistic.context === context && statistic.subContext) || []),
  );
  const options = keys.map((key) => ({ key, label: STATISTICS_SUB_CONTEXTS[key].title }));
  // Must run even when there are no options: the caller then hears undefined and forgets the
  // subcontext of the previous context. Two contexts with the same keys keep the current choice.
  const [chosen, choose] = useFirstOption(options, onChange);
  if (options.length === 0) return null;
  // Until the first choice is made, the first tab is already marked as active.
  return (
    <Suspense>
      <Tabs
        className="dashboard-history-metrics_device-filter"
        tabPlacement="bottom"
        items={options}
        activeKey={chosen ?? options[0]?.key ?? ""}
        onChange={choose}
      />
    </Suspense>
  );
}

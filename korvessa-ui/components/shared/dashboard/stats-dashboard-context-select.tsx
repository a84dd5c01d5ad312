/*
 * Offers each context once, followed by the statistics that have none, and reports the chosen key
 * to the caller. useFirstOption holds the choice and makes the first one by itself.
 */
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { Statistic } from "korvessa-ui/components/shared/dashboard/statistic";
import { useFirstOption } from "korvessa-ui/components/shared/dashboard/use-first-option";
import { STATISTICS_CONTEXT } from "korvessa-utilities/constants/statistics";
import { uniq } from "korvessa-vendor/lodash";

type Props = Readonly<{ statistics: readonly Statistic[]; onChange: (key: string | undefined) => void }>;

/** Chooses among the figures of a dashboard; those that belong together are one choice. */
export function StatsDashboardContextSelect({ statistics, onChange }: Props) {
  // Two statistics of context "a" and one of type "c" without a context give the two options "a"
  // and "c".
  const options = [
    ...uniq(statistics.flatMap(({ context }) => context ?? [])).map((key) => ({
      key,
      text: STATISTICS_CONTEXT[key].title,
    })),
    ...statistics.filter(({ context }) => !context).map(({ type, title }) => ({ key: type, text: title })),
  ];
  // Stands above the returns so that a single option, shown as a mere heading, is still reported
  // to the caller.
  const [chosen, choose] = useFirstOption(options, onChange);
  if (options.length <= 1) return options[0] ? <h4>{options[0].text}</h4> : null;
  return (
    <AdvancedSelect
      className="dashboard-history-metrics_graph-select m-light m-medium"
      aria-label="Statistic"
      options={options}
      value={chosen}
      onChange={(key) => choose(String(key))}
      dropdownMatchSelectWidth={false}
    />
  );
}

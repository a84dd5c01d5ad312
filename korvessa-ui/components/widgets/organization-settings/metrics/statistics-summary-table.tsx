/*
 * Draws a table with one row per statistic: its title, an optional help icon with a tooltip, and
 * its figure. Titles and help texts come from the statistics, while the figures are looked up in
 * the result by type through figureOf, which the CSV export uses too.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { Statistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { clsx } from "korvessa-vendor/clsx";
import { Suspense } from "korvessa-vendor/react";
import { FormattedNumber } from "korvessa-vendor/react-intl";

/**
 * Loaded through a dynamic import. Each icon sits in its own Suspense without a fallback, so
 * waiting for the tooltip blanks that icon alone and not the table.
 */
const Tooltip = lazyPart(() => import("korvessa-ui/components/shared/kit/tooltip"));

type Props = Readonly<{
  className?: string;
  title: string;
  statistics: readonly Pick<Statistic, "type" | "title" | "helpText">[];
  /** What the server has answered, by the figures' types. */
  result?: object;
}>;

/** The figure of a type; nothing when it is neither a number nor a text. */
export const figureOf = (result: object, type: string): number | string => {
  // With a result of { X: { value: 0 } } the type X gives 0, and a type that is absent gives "".
  const value = memberOf(memberOf(result, type), "value");
  // The check is on the type and not on truthiness, so a zero is kept as a figure.
  return typeof value === "number" ? value : (textOf(memberOf(result, type), "value") ?? "");
};

/**
 * Numbers are formatted for the locale here and not in figureOf, which leaves them raw for the
 * export.
 */
function Figure({ value }: Readonly<{ value: number | string }>) {
  return typeof value === "number" ? <FormattedNumber value={value} /> : value;
}

/** Figures below each other, each with its explanation. */
export const StatisticsSummaryTable = ({ className, title, statistics, result = {} }: Props) => (
  <table className={clsx("data-table m-unstackable", className)}>
    <thead>
      <tr>
        <th colSpan={2}>
          <h4 className="l-mb-0">{title}</h4>
        </th>
      </tr>
    </thead>
    <tbody>
      {statistics.map(({ type, title: name, helpText }) => (
        <tr key={type}>
          <td>
            {name}{" "}
            {helpText && (
              <Suspense>
                <Tooltip title={helpText} placement="bottom" mouseEnterDelay={0.75}>
                  <span className="help-icon" role="img" tabIndex={0} aria-label={helpText}>
                    <Icon name="fal fa-question-circle" />
                  </span>
                </Tooltip>
              </Suspense>
            )}{" "}
          </td>
          <td className="t-align-right">
            <strong>
              <Figure value={figureOf(result, type)} />
            </strong>
          </td>
        </tr>
      ))}
    </tbody>
  </table>
);

/*
 * Reads a statistic whose value is a list of rows and draws it as a table, with the columns taken
 * from the statistic's config. The three readers are exported so that the CSV export works from
 * the same columns, rows and cells. Each of them copes with missing data.
 */
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { Statistic } from "korvessa-utilities/korvessa-statistics/statistic-factory";
import { useIntl } from "korvessa-vendor/react-intl";

type Described = Pick<Statistic, "type" | "config">;

/**
 * Anything but an array counts as empty, so a missing config or value leads to no columns or no
 * rows.
 */
const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

export const columnsOf = ({ config }: Described): readonly Readonly<{ key: string; label: string }>[] =>
  listOf(memberOf(config, "columns")).map((column) => ({
    key: textOf(column, "key") ?? "",
    label: textOf(column, "label") ?? "",
  }));

export const rowsOf = (result: object, { type }: Described): readonly unknown[] =>
  listOf(memberOf(memberOf(result, type), "value"));

/**
 * Zero stays 0, while null, booleans and objects become an empty cell.
 */
export const cellOf = (row: unknown, key: string): string | number => {
  const value = memberOf(row, key);
  return typeof value === "number" || typeof value === "string" ? value : "";
};

/** A figure that is a table itself. Without rows there is none. */
export function StatisticsDetailedTable({
  statistic,
  result = {},
}: Readonly<{ statistic: Described; result?: object }>) {
  // Called before the early return, as hooks must run in every render.
  const { formatNumber } = useIntl();
  const rows = rowsOf(result, statistic);
  if (rows.length === 0) return null;
  const columns = columnsOf(statistic);
  return (
    <table className="data-table m-unstackable">
      <thead>
        <tr>
          {columns.map(({ key, label }) => (
            <th key={key}>{label}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map((row, position) => (
          <tr key={position}>
            {columns.map(({ key }) => {
              // Only numbers are formatted for the reader's locale; a figure sent as text is shown
              // unchanged.
              const cell = cellOf(row, key);
              return <td key={key}>{typeof cell === "number" ? formatNumber(cell) : cell}</td>;
            })}
          </tr>
        ))}
      </tbody>
    </table>
  );
}

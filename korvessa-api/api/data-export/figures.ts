/*
 * Turns the statistics of one dashboard tab into the rows of an export. The viewer's rights are
 * checked first, then the statistics of the tab are picked and queried together. The component
 * type of the first result settles the layout: charts share one table by day, a table keeps its
 * own columns, and other results become pairs of title and value. Without rights or results there
 * are no rows.
 */
import type { Viewer } from "korvessa-api/utils/access/viewer";
import { schema } from "korvessa-platform/schema/schema";
import { id } from "korvessa-schema/types/optional";
import {
  queryStatistics,
  type StatisticResult,
} from "korvessa-utilities/korvessa-statistics/query-statistics";
import { Statistics } from "korvessa-utilities/korvessa-statistics/statistics";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { STATISTICS_COMPONENT_TYPES } from "korvessa-utilities/constants/statistics";
import { valuesOf } from "korvessa-utilities/constants/table";
import { uniq } from "korvessa-vendor/lodash";

const termsSchema = schema({
  /** A tab of the dashboard, or a figure that stands in none. */
  type: String,
  startDate: Date,
  endDate: Date,
  organizationId: id,
  labelId: id,
});

type Row = readonly unknown[];

const entriesOf = ({ value }: StatisticResult): readonly unknown[] => (Array.isArray(value) ? value : []);

/** A line for each day, with the figures of the tab beside each other. */
function byDay(results: readonly StatisticResult[]): Row[] {
  const days = uniq(results.flatMap(entriesOf).map((point) => textOf(point, "date") ?? "")).sort();
  // Looked up by day, so a figure that lacks a day gets 0: with 3 in the first and no point in the
  // second, the row ends in 3, 0.
  const figures = results.map(
    (result) =>
      new Map(entriesOf(result).map((point) => [memberOf(point, "date"), memberOf(point, "value")])),
  );
  return [
    ["Day", ...results.map(({ title }) => title)],
    // It begins with the date by the community's clocks.
    ...days.map((day) => [
      day.slice(0, "YYYY-MM-DD".length),
      ...figures.map((values) => values.get(day) ?? 0),
    ]),
  ];
}

/**
 * The configured columns set the order of the cells; without a list of them, each row comes out
 * empty.
 */
function asTable(result: StatisticResult): Row[] {
  const given = memberOf(result.config, "columns");
  const columns: readonly unknown[] = Array.isArray(given) ? given : [];
  const keys = columns.map((column) => textOf(column, "key") ?? "");
  return [
    columns.map((column) => textOf(column, "label")),
    ...entriesOf(result).map((entry) => keys.map((key) => memberOf(entry, key))),
  ];
}

/** The figures of a dashboard's tab, for its administrators; those of a booth also for its staff. */
export async function exportFigures(viewer: Viewer, terms: object): Promise<Row[]> {
  const { type: wanted, ...filter } = termsSchema.parse(terms);
  const { communityId, isAdministrator, organizationId } = viewer;
  // Without the first test, a viewer of no organisation who names none would pass as staff, as
  // undefined equals undefined.
  const isStaff = organizationId !== undefined && organizationId === filter.organizationId;
  if (!communityId || !(isAdministrator || isStaff)) return [];
  // A statistic with a context is found by that alone, not by its own type.
  const types = valuesOf(Statistics)
    .filter(({ type, context }) => (context ?? type) === wanted)
    .map(({ type }) => type);
  const results = valuesOf(await queryStatistics(types, { ...filter, communityId })).flatMap(
    (one) => one ?? [],
  );
  // Charts each get a column, but of several tables only this first one is written.
  const [first] = results;
  if (first?.componentType === STATISTICS_COMPONENT_TYPES.CHART) return byDay(results);
  if (first?.componentType === STATISTICS_COMPONENT_TYPES.TABLE) return asTable(first);
  return results.map(({ title, value }) => [title, value]);
}

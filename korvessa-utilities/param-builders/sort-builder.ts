import { type Comparison, compileSort } from "korvessa-platform/documents/sort";
import type { SortDirection } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { FieldPath } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { uniqBy } from "korvessa-vendor/lodash";

const { ASCENDING, DESCENDING } = SORT_ORDER;

const entry = schema({ field: FieldPath, order: { type: Number, allowedValues: [ASCENDING, DESCENDING] } });

const MOST_FIELDS = 20;

type Settings = Readonly<{
  /** The order when the terms have no `sortBy`. Without it they must have one. */
  defaults?: readonly Sort[];
  /** Decides between records that are equal so far. */
  staticDefaults?: readonly Sort[];
}>;

export const sortSchema = ({ defaults, staticDefaults }: Settings) =>
  schema({
    sortBy: { type: Array, optional: defaults !== undefined, defaultValue: defaults, maxCount: MOST_FIELDS },
    "sortBy.$": entry,
    staticSortBy: { type: Array, optional: true, defaultValue: staticDefaults, maxCount: MOST_FIELDS },
    "staticSortBy.$": entry,
  });

/** The first entry of a field counts. */
const sortList = <Entry extends { field: unknown }>(...lists: readonly (readonly Entry[])[]): Entry[] =>
  uniqBy(lists.flat(), "field");

/** Equal orders are one function, so that live queries recognise each other. */
const comparisons = new Map<string, Comparison>();

/** The comparison by which the browser sorts its records: in the same order as the server. */
export function createClientSort(
  sortBy: readonly Readonly<{ field: unknown; order: unknown }>[],
  staticSortBy: typeof sortBy = [],
): Comparison {
  const fields = sortList(sortBy, staticSortBy).map(({ field, order }): [string, SortDirection] => {
    if (typeof field !== "string")
      throw new TypeError(`The client sorts by text fields only, not ${String(field)}`);
    if (typeof order !== "number")
      throw new TypeError(`The client sorts by numeric order only, not ${String(order)}`);
    return [field, order < 0 ? DESCENDING : ASCENDING];
  });
  const key = JSON.stringify(fields);
  const comparison = comparisons.get(key) ?? compileSort(fields);
  comparisons.set(key, comparison);
  return comparison;
}

export const sortConverter = ({
  sortBy = [],
  staticSortBy = [],
}: DocumentOf<ReturnType<typeof sortSchema>>) => ({
  sort: isServer
    ? Object.fromEntries(sortList(sortBy, staticSortBy).map(({ field, order }) => [field, order]))
    : createClientSort(sortBy, staticSortBy),
});

/** The latest change comes first, unless the settings or the terms say otherwise. */
export const sortBuilder = (settings: Settings = { defaults: [{ field: "updatedAt", order: DESCENDING }] }) =>
  paramBuilder(sortSchema(settings), sortConverter);

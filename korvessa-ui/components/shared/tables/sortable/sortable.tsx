/*
 * Holds the sort terms of a list and hands them to the view with handlers to change or clear them.
 * A new sort is merged into the present terms, stored here first and then reported to the owner
 * through onFilter and onSort. Clearing takes the same path with the default terms and ends in
 * onClearSort.
 */
import { useGiven } from "korvessa-ui/hooks/use-given";
import type { Composer } from "korvessa-ui/util/compose/composer";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { getDisplayName } from "korvessa-vendor/composers";
import type { ComponentType } from "korvessa-vendor/react";

type Sorts = readonly Sort[];
/** A field by which a list is to be sorted. Without an order it turns the present one. */
type NewSort = Readonly<{ field: string; order?: unknown }>;

type Given = Readonly<{
  sortBy?: Sorts | undefined;
  onFilter?: (() => void) | undefined;
  onSort?: ((sortBy: Sorts) => void) | undefined;
  onClearSort?: ((sortBy: Sorts) => void) | undefined;
}>;

type Added = Readonly<{
  sortBy: Sorts;
  onSort: (sortBy: readonly NewSort[]) => void;
  onClearSort: () => void;
}>;

const { ASCENDING, DESCENDING } = SORT_ORDER;

/**
 * A number decides by its sign: "-1" gives DESCENDING, 0 and "1" give ASCENDING. Anything that
 * does not parse, such as undefined, turns the present order, and a field not sorted so far begins
 * with DESCENDING.
 */
function orderOf(order: unknown, current: Sort | undefined): Sort["order"] {
  const given = Number.parseInt(String(order), 10);
  if (!Number.isNaN(given)) return given < 0 ? DESCENDING : ASCENDING;
  return current?.order === DESCENDING ? ASCENDING : DESCENDING;
}

/** The new terms, and behind them the others that are still there. */
export function mergeSorts(added: readonly NewSort[], current: Sorts): Sorts {
  // Fields named anew are dropped from the old terms below, so that an old term does not stand
  // beside its new one.
  const fields = new Set(added.map(({ field }) => field));
  const merged = added.map((sort) => {
    const present = current.find(({ field }) => field === sort.field);
    // The present term is spread first, so its other properties survive unless the new one sets
    // them. The order comes last because sort.order may be missing or text.
    return { ...present, ...sort, order: orderOf(sort.order, present) };
  });
  // With a ascending and b descending, adding b without an order gives b ascending, then a
  // ascending.
  return [...merged, ...current.filter(({ field }) => !fields.has(field))];
}

/** Lets a list show at once how it is sorted, and tells the list's state. */
export function sortableTable(options?: Readonly<{ defaultSortBy?: Sorts }>): Composer<Added, Given>;
export function sortableTable({ defaultSortBy = [] }: Readonly<{ defaultSortBy?: Sorts }> = {}) {
  return (View: ComponentType<Given & Added>): ComponentType<Given> => {
    const SortableTable = (props: Given) => {
      // The default steps in only for undefined: an empty sortBy from the owner stays empty.
      const { sortBy: given = defaultSortBy, onFilter, onSort, onClearSort } = props;
      const [sortBy, setSortBy] = useGiven(given);
      const sort: Added["onSort"] = (added) => {
        const next = mergeSorts(added, sortBy);
        setSortBy(next);
        // Called without arguments and before onSort, so the new terms reach the owner only with
        // the next call.
        onFilter?.();
        onSort?.(next);
      };
      const clear = (): void => {
        // Goes back to the defaults of the composer, not to the sortBy that the owner gave.
        setSortBy(defaultSortBy);
        onFilter?.();
        onClearSort?.(defaultSortBy);
      };
      return <View {...props} sortBy={sortBy} onSort={sort} onClearSort={clear} />;
    };
    SortableTable.displayName = `SortableTable(${getDisplayName(View)})`;
    return SortableTable;
  };
}

export default sortableTable;

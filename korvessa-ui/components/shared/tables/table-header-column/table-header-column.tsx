import type { ColumnClick, Identity } from "korvessa-ui/components/shared/tables/cells";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { createElement } from "korvessa-vendor/react";
import type { PropsWithChildren, SyntheticEvent } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    columnNumber?: number | undefined;
    columnId?: Identity;
    onClick?: ColumnClick | undefined;
    /** How the table is sorted. Without it the column cannot be. */
    sortBy?: readonly Sort[] | undefined;
    className?: string | undefined;
    tagName?: string | undefined;
  }>
>;

function SortIndicator({ sortBy: [first], column }: Readonly<{ sortBy: readonly Sort[]; column: Identity }>) {
  const isSorted = first !== undefined && first.field === column;
  const direction = first?.order === SORT_ORDER.ASCENDING ? "up" : "down";
  const icon = isSorted ? `fas fa-sort-${direction}` : "fal fa-sort";
  return <i className={`flex-table_sort-ctrl ${icon}`} aria-hidden />;
}

/** The head of a column, with a sign of how the table is sorted by it. */
export function TableHeaderColumn({
  columnNumber,
  columnId,
  onClick,
  sortBy,
  className,
  tagName = "div",
  children,
}: Props) {
  const column = columnId ?? columnNumber;
  return createElement(
    tagName,
    { className, onClick: (event: SyntheticEvent) => onClick?.(column, event) },
    children,
    sortBy && <SortIndicator sortBy={sortBy} column={column} />,
  );
}

export default TableHeaderColumn;

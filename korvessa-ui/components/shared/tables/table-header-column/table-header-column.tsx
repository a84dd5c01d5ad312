import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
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

/** How a table is sorted by a column: the icon that shows it, and the word that tells it. */
const ORDERS = {
  none: "fal fa-sort",
  ascending: "fas fa-sort-up",
  descending: "fas fa-sort-down",
} as const;

function orderOf([first]: readonly Sort[], column: Identity): keyof typeof ORDERS {
  if (!first || first.field !== column) return "none";
  return first.order === SORT_ORDER.ASCENDING ? "ascending" : "descending";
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
  const order = sortBy && orderOf(sortBy, column);
  return createElement(
    tagName,
    {
      className,
      onClick: (event: SyntheticEvent) => onClick?.(column, event),
      // It stays the head of a column, so it cannot be a button.
      ...(order && tagName === "th" && { "aria-sort": order }),
      ...(order && tagName === "th" && onClick && { tabIndex: 0, onKeyDown: BUTTON_ROLE.onKeyDown }),
    },
    children,
    order && <i className={`flex-table_sort-ctrl ${ORDERS[order]}`} aria-hidden />,
  );
}

export default TableHeaderColumn;

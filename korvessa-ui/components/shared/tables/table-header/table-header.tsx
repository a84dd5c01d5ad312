/*
 * Draws the head of a table by cloning each row it is given, so that the row knows its place and a
 * click does not mark it as selected. On request the last row begins with one more cell, whose
 * checkbox shows what the parent says and passes changes back to it.
 */
import { settingsOverrides } from "korvessa-styles/styles/shared/admin-overrides";
import { Checkbox } from "korvessa-ui/components/orvane-ui/checkbox";
import { elementsOf } from "korvessa-ui/components/shared/tables/cells";
import { TableHeaderColumn } from "korvessa-ui/components/shared/tables/table-header-column/table-header-column";
import { cloneElement, createElement } from "korvessa-vendor/react";
import type { ComponentProps, PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    className?: string | undefined;
    tagName?: string | undefined;
    columnTagName?: string | undefined;
    /** Begins the last row with a box that selects all. */
    enableSelectAll?: boolean | undefined;
    allSelected?: boolean | undefined;
    onSelectAll?: ComponentProps<typeof Checkbox>["onChange"];
    /**
     * Goes to the cell of the select-all box alone; the other cells keep their own classes.
     */
    rowColumnClassName?: string | undefined;
  }>
>;

/** The head of a table. */
function TableHeader({
  className = "",
  tagName = "div",
  columnTagName = "div",
  enableSelectAll,
  allSelected = false,
  onSelectAll,
  rowColumnClassName,
  children,
}: Props) {
  const rows = elementsOf(children);
  const selectAll = (
    <TableHeaderColumn key="select-all" className={rowColumnClassName} tagName={columnTagName}>
      <Checkbox
        settings={settingsOverrides}
        checked={allSelected}
        onChange={(event) => onSelectAll?.(event)}
      />
    </TableHeaderColumn>
  );
  return createElement(
    tagName,
    { className },
    rows.map((row, rowNumber) => {
      const placed = { rowNumber, selectable: false };
      // Children given to cloneElement replace the row's own, so these are passed on again after
      // the box. With two rows, the one numbered 1 gets it. The box is then cell 0, and TableRow
      // counts the row's own cells from 1.
      return enableSelectAll && rowNumber === rows.length - 1
        ? cloneElement(row, placed, selectAll, ...elementsOf(row.props.children))
        : cloneElement(row, placed);
    }),
  );
}
TableHeader.displayName = "TableHeader";

export default TableHeader;

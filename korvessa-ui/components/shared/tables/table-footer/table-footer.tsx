/*
 * Draws the rows of a foot as clones, each with its number counted from 0 and with selection
 * turned off. Clicks on a row or a cell reach the row's own handler as well as the one given to
 * the foot.
 */
import { elementsOf } from "korvessa-ui/components/shared/tables/cells";
import type { CellClick, RowClick } from "korvessa-ui/components/shared/tables/cells";
import { clsx } from "korvessa-vendor/clsx";
import { cloneElement, createElement } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    tagName?: string | undefined;
    className?: string | undefined;
    /** Only the given classes count. */
    overrideClassNames?: boolean | undefined;
    onRowClick?: RowClick | undefined;
    onCellClick?: CellClick | undefined;
  }>
>;

/** The foot of a table. */
const TableFooter = ({
  tagName = "div",
  className,
  overrideClassNames = false,
  onRowClick,
  onCellClick,
  children,
}: Props) =>
  createElement(
    tagName,
    { className: overrideClassNames ? className : clsx("tfoot", className) },
    elementsOf(children).map((row, rowNumber) =>
      cloneElement(row, {
        rowNumber,
        selectable: false,
        // The clone's handler replaces the row's own, so that one is called from here, before the
        // foot's and with the same arguments.
        onRowClick: (...click: Parameters<RowClick>) => {
          row.props.onRowClick?.(...click);
          onRowClick?.(...click);
        },
        onCellClick: (...click: Parameters<CellClick>) => {
          row.props.onCellClick?.(...click);
          onCellClick?.(...click);
        },
      }),
    ),
  );
TableFooter.displayName = "TableFooter";

export default TableFooter;

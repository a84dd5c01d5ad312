import type { ColumnClick, Identity } from "korvessa-ui/components/shared/tables/cells";
import { createElement } from "korvessa-vendor/react";
import type { HTMLAttributes, SyntheticEvent } from "korvessa-vendor/react";

type Props = Omit<HTMLAttributes<HTMLElement>, "onClick"> &
  Readonly<{
    columnNumber?: number | undefined;
    columnId?: Identity;
    onClick?: ColumnClick | undefined;
    tagName?: string | undefined;
    colSpan?: number | undefined;
  }>;

/** A cell. It is known by its id, else by its place in the row. */
const TableRowColumn = ({ columnNumber, columnId, onClick, tagName = "div", ...rest }: Props) =>
  createElement(tagName, {
    ...rest,
    onClick: (event: SyntheticEvent) => onClick?.(columnId ?? columnNumber, event),
  });

export default TableRowColumn;

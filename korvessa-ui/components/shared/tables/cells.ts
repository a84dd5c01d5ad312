import { Children, isValidElement } from "korvessa-vendor/react";
import type { ReactElement, ReactNode, SyntheticEvent } from "korvessa-vendor/react";

export type Identity = string | number | undefined;

export type RowClick = (row: Identity, event: SyntheticEvent) => void;
export type CellClick = (row: Identity, column: Identity, event: SyntheticEvent) => void;
export type ColumnClick = (column: Identity, event: SyntheticEvent) => void;

/** What rows and cells learn from the part of the table around them. */
export type Placed = Readonly<{
  rowNumber?: number | undefined;
  rowId?: Identity;
  columnNumber?: number | undefined;
  columnId?: Identity;
  selectable?: boolean | undefined;
  children?: ReactNode;
  onClick?: ((column: Identity, event: SyntheticEvent) => void) | undefined;
  onRowClick?: RowClick | undefined;
  onCellClick?: CellClick | undefined;
}>;

const isPlaced = (child: ReactNode): child is ReactElement<Placed> => isValidElement<Placed>(child);

/** The rows of a part, or the cells of a row: what is no element is passed over. */
export const elementsOf = (children: ReactNode): ReactElement<Placed>[] =>
  Children.toArray(children).filter(isPlaced);

/*
 * Draws a row and gives its cells their places and a click handler. A click on a cell is told to
 * the row's onCellClick, then to the cell's own handler, and then bubbles to the row, which turns
 * its mark and calls onRowClick. The mark is local state, taken from the parent again with new
 * props.
 */
import { elementsOf } from "korvessa-ui/components/shared/tables/cells";
import type { CellClick, Identity, RowClick } from "korvessa-ui/components/shared/tables/cells";
import { clsx } from "korvessa-vendor/clsx";
import { cloneElement, createElement, useState } from "korvessa-vendor/react";
import type { HTMLAttributes, PropsWithChildren, Ref, SyntheticEvent } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    rowNumber?: number | undefined;
    rowId?: Identity;
    id?: string | undefined;
    className?: string | undefined;
    tagName?: string | undefined;
    selectable?: boolean | undefined;
    selected?: boolean | undefined;
    onRowClick?: RowClick | undefined;
    onCellClick?: CellClick | undefined;
    innerRef?: Ref<HTMLElement> | undefined;
    draggableProps?: HTMLAttributes<HTMLElement> | undefined;
    dragHandleProps?: HTMLAttributes<HTMLElement> | null | undefined;
  }>
>;

/** A row. It is known by its id, else by its place; a click selects it where rows can be selected. */
function TableRow(props: Props) {
  const { rowNumber, rowId, id, className, tagName = "div", selectable = true, selected = false } = props;
  const { onRowClick, onCellClick, innerRef, draggableProps, dragHandleProps, children } = props;
  const [seen, setSeen] = useState(props);
  const [isSelected, setIsSelected] = useState(selected);
  // A parent that draws again brings a new props object, while a change of the row's own state
  // keeps the old one. So a mark set by a click lasts until the parent draws, and then selected
  // decides. Without setSeen this would repeat without end.
  if (seen !== props) {
    setSeen(props);
    if (selectable) setIsSelected(selected);
  }
  const row = rowId ?? rowNumber;
  const click = (event: SyntheticEvent): void => {
    if (selectable) setIsSelected(!isSelected);
    onRowClick?.(row, event);
  };
  return createElement(
    tagName,
    {
      ...draggableProps,
      ...dragHandleProps,
      id,
      className: clsx(className, isSelected && "selected"),
      ref: innerRef,
      onClick: click,
    },
    elementsOf(children).map((cell, columnNumber) =>
      cloneElement(cell, {
        columnNumber,
        // Takes the place of the cell's own onClick in the clone, which is why that one is called
        // from here.
        onClick: (column: Identity, event: SyntheticEvent) => {
          onCellClick?.(row, column, event);
          cell.props.onClick?.(column, event);
        },
      }),
    ),
  );
}
TableRow.displayName = "TableRow";

export default TableRow;

import { elementsOf } from "korvessa-ui/components/shared/tables/cells";
import { cloneElement, createElement } from "korvessa-vendor/react";
import type { PropsWithChildren, Ref } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    tagName?: string | undefined;
    className?: string | undefined;
    paginableRef?: Ref<HTMLElement> | undefined;
  }>
>;

/** The rows of a table, each with its number. */
const TableBody = ({ tagName = "div", className, paginableRef, children }: Props) =>
  createElement(
    tagName,
    { className, ref: paginableRef },
    elementsOf(children).map((row, rowNumber) =>
      // Only rows have a number: loaders and such stand between them.
      typeof row.type === "string" ? row : cloneElement(row, { rowNumber }),
    ),
  );

export default TableBody;

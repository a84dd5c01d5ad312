import { clsx } from "korvessa-vendor/clsx";
import { createElement } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{ tagName?: string | undefined; className?: string | undefined; id?: string | undefined }>
>;

/** The frame around a table's head, body and foot. What is wider than the page scrolls inside. */
const Table = ({ tagName = "div", className, id, children }: Props) => (
  <div className="flex-table_wrapper">
    {createElement(tagName, { id, className: clsx("flex-table", className) }, children)}
  </div>
);

export default Table;

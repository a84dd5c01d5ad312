import { useEffect, useRef, useState } from "korvessa-vendor/react";
import type { HTMLAttributes, ReactNode } from "korvessa-vendor/react";

/** Rows beyond the visible ones, so that a fast finger sees no gap. */
const SPARE = 4;

type Props<Item> = Omit<HTMLAttributes<HTMLDivElement>, "children"> &
  Readonly<{
    items: readonly Item[];
    /** The list's height in pixels, when it has enough rows. */
    height: number;
    rowHeight: number;
    /** The row that is to be in view. */
    activeIndex?: number | undefined;
    /** Draws a row; it has to have a key. */
    children: (item: Item, index: number) => ReactNode;
  }>;

/** A list of which only the rows in view are drawn. All are equally high. */
export function VirtualList<Item>({ items, height, rowHeight, activeIndex, children, ...rest }: Props<Item>) {
  const listRef = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(0);
  useEffect(() => {
    const list = listRef.current;
    if (!list || activeIndex === undefined) return;
    const start = activeIndex * rowHeight;
    if (start < list.scrollTop) list.scrollTop = start;
    else if (start + rowHeight > list.scrollTop + height) list.scrollTop = start + rowHeight - height;
  }, [activeIndex, height, rowHeight]);

  const first = Math.max(0, Math.floor(top / rowHeight) - SPARE);
  const last = Math.ceil((top + height) / rowHeight) + SPARE;
  return (
    <div
      {...rest}
      ref={listRef}
      style={{ maxHeight: height, overflowY: "auto" }}
      onScroll={({ currentTarget }) => setTop(currentTarget.scrollTop)}
    >
      <div
        role="presentation"
        style={{ boxSizing: "border-box", height: items.length * rowHeight, paddingTop: first * rowHeight }}
      >
        {items.slice(first, last).map((item, index) => children(item, first + index))}
      </div>
    </div>
  );
}

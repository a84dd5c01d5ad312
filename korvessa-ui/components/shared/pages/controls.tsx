import { clsx } from "korvessa-vendor/clsx";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<Readonly<{ className?: string | undefined }>>;

/** The buttons at the top right of a page. */
export const Controls = ({ className, children }: Props) => (
  <div className={clsx("btn-controls top-right", className)}>{children}</div>
);

import { clsx } from "korvessa-vendor/clsx";
import type { CSSProperties } from "korvessa-vendor/react";

type Props = Readonly<{ className?: string | undefined; style?: CSSProperties | undefined }>;

/** Keeps a control's place until the component kit has arrived. */
export const Pending = ({ className, style }: Props) => (
  <div className={clsx(className, "input")} style={style} aria-busy />
);

/*
 * Reserves height through bottom padding, which CSS measures against the width of the containing
 * block.
 */
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { PropsWithChildren } from "korvessa-vendor/react";

/**
 * The ratio is width over height: 2 gives a padding of 50%, the default 1 gives 100%, a square. It
 * must not be zero.
 */
type Props = PropsWithChildren<
  Readonly<{ styleName: StyleName; ratio?: number | undefined; background?: string | undefined }>
>;

/** Keeps the proportions of what it holds, whatever its width. */
export const AspectRatio = ({ children, ratio = 1, background = "transparent", styleName }: Props) => (
  <div
    {...styleName("aspectRatio", "aspect-ratio-outer-wrapper")}
    style={{ paddingBottom: `${100 / ratio}%`, backgroundColor: background }}
  >
    <div className="aspect-ratio-inner-wrapper">{children}</div>
  </div>
);

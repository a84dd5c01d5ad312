import type { ElementType, MouseEvent, ReactNode } from "korvessa-vendor/react";

/** What the callers of all card buttons can give them. */
export type CardButtonProps = Readonly<{
  /** Drawn around the link, like the item of a list. */
  Wrapper?: ElementType | undefined;
  className?: string | undefined;
  /** Called on a click, before the button's own work. */
  onClick?: ((event: MouseEvent) => void) | undefined;
  /** Stand in the place of the usual text. */
  children?: ReactNode;
}>;

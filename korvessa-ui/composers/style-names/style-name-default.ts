import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { adds } from "korvessa-ui/util/compose/composer";
import { clsx } from "korvessa-vendor/clsx";
import type { ClassValue } from "korvessa-vendor/clsx";

/** For components outside of every widget: the names are the classes. */
export const styleNameDefault = (...classNames: readonly ClassValue[]): Readonly<{ className: string }> => ({
  className: classNames.map((name) => clsx(name)).join(" "),
});

/** Adds the default where the parent gives no function that names the parts. */
export const withStyleNameDefault = adds(
  "withStyleNameDefault",
  ({ styleName = styleNameDefault }: Readonly<{ styleName?: StyleName }>) => ({ styleName }),
);

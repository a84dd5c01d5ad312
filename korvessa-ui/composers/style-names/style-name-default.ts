import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { adds } from "korvessa-ui/util/compose/composer";

/** For components outside of every widget: the names are the classes. */
export const styleNameDefault = (...classNames: readonly unknown[]): Readonly<{ className: string }> => ({
  className: classNames.map((name) => name ?? "").join(" "),
});

/** Adds the default where the parent gives no function that names the parts. */
export const withStyleNameDefault = adds(
  "withStyleNameDefault",
  ({ styleName = styleNameDefault }: Readonly<{ styleName?: StyleName }>) => ({ styleName }),
);

import { layoutHeader } from "korvessa-styles/styles/shared/layouts";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { GREENCON as contentOnlyLayout } from "korvessa-styles/styles/widgets/content-only-layout/styles";

/** A page of one list, with its bar to search and filter at the top. */
const listLayout = (context: StyleContext): SheetDefinition => ({
  ...contentOnlyLayout(),
  ...layoutHeader(context),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(listLayout);

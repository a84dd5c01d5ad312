import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition } from "korvessa-styles/styles/style-module";

/** The widgets inside draw all that is seen of the column. */
const contentOnlyLayout = (): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...clearfix(), boxSizing: "border-box" },
  container: { ...clearfix(), boxSizing: "border-box" },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(contentOnlyLayout);

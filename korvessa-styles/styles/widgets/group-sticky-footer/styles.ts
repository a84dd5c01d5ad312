import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";

/** A bar that stays at the lower edge of the screen. */
function groupStickyFooter(context: StyleContext): SheetDefinition {
  const { section, ...rest } = group(context);
  return {
    ...rest,
    section: {
      ...clearfix(),
      extend: section,
      // The bar is white in every theme, so its text cannot have the page's colour.
      background: "#fff",
      color: context.userSettings.fontColor ?? context.theme.colors.gray600,
      boxShadow: "0 -1px 0 rgba(0, 0, 0, 0.5)",
      boxSizing: "border-box",
      width: "100%",
      zIndex: "10",
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupStickyFooter);

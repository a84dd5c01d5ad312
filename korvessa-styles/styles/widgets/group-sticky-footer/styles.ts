import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";
import { group } from "korvessa-styles/styles/widgets/group/styles";
import { getCombiningColor, isLight } from "korvessa-utilities/common/color";

/**
 * The bar is white. Only on dark pages, where the texts of all that stands in it are light, it is as dark as dialogs are,
 * unless people have chosen a colour for its own texts.
 */
function groundOf({ userSettings, userInheritedSettings, theme }: StyleContext) {
  const { backgroundColor: page = variables.colors.white, gray600 } = theme.colors;
  const { fontColor } = userSettings;
  return fontColor || isLight(getCombiningColor(userInheritedSettings.backgroundColor ?? page, page))
    ? { background: "#fff", color: fontColor ?? gray600, boxShadow: "0 -1px 0 rgba(0, 0, 0, 0.5)" }
    : { background: "var(--raised)", color: "var(--ink)", boxShadow: "0 -1px 0 var(--line)" };
}

/** A bar that stays at the lower edge of the screen. */
function groupStickyFooter(context: StyleContext): SheetDefinition {
  const { section, ...rest } = group(context);
  return {
    ...rest,
    section: {
      ...clearfix(),
      extend: section,
      ...groundOf(context),
      boxSizing: "border-box",
      width: "100%",
      zIndex: "10",
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupStickyFooter);

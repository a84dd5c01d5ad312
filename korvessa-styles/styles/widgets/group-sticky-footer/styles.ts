import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { group } from "korvessa-styles/styles/widgets/group/styles";

const WHITE = "#fff";

/** A bar that stays at the lower edge of the screen. */
function groupStickyFooter(context: StyleContext): SheetDefinition {
  const { section, ...rest } = group(context);
  return {
    ...rest,
    section: {
      ...clearfix(),
      extend: section,
      background: WHITE,
      // Whatever background is set, the text stands on this one.
      color: smartColor(context, "fontColor", { baseColor: WHITE }),
      boxShadow: "0 -1px 0 rgba(0, 0, 0, 0.5)",
      boxSizing: "border-box",
      width: "100%",
      zIndex: "10",
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupStickyFooter);

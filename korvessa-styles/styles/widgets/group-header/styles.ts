/*
 * Builds the page header on the plain group and arranges the desktop navigation through global
 * rules. The section extends the group's and then sets its own background, focus ring, stacking
 * and square corners.
 */
import { focusRing } from "korvessa-styles/styles/look";
import { child, clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { darken } from "korvessa-vendor/polished";

/** The head of a page: the logo at one side, the navigation in the rest of the row. */
function groupHeader(context: StyleContext): SheetDefinition {
  // A background set on the header itself is used as it is; one inherited from people's other
  // settings is darkened by 0.1, so that the header stands out from it.
  const { settings, userSettings, userInheritedSettings } = context;
  const { section, container } = group(context);
  // The first group in the navigation row keeps to its content and the last takes the free room. A
  // single group is both, and as the later rule wins, it fills the row.
  return {
    "@global": {
      ".group-desktop-navigation": {
        overflow: "visible !important",
        ...child("> .container", {
          display: "flex",
          "& > .group:first-of-type": { flex: "0" },
          "& > .group:last-of-type": { flex: "1" },
        }),
      },
    },
    section: {
      ...clearfix(),
      extend: section,
      ...focusRing(smartColor(context)),
      backgroundColor:
        userSettings.backgroundColor ??
        darken(0.1, userInheritedSettings.backgroundColor) ??
        settings.backgroundColor,
      zIndex: "100",
      borderRadius: "0",
    },
    container: { extend: container },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupHeader);

/*
 * Fits the component kit's tabs to the settings, with selectors put together from the kit's class
 * constants. One `active` colour is worked out against the ground and shared by hovered, pressed
 * and chosen tabs; chosen card tabs get a colour of their own.
 */
import kit from "korvessa-styles/styles/kit";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import { readableShade } from "korvessa-utilities/common/color";
import { rgba } from "korvessa-vendor/polished";

/** The component kit's tabs inside the element that has this rule. */
function tabs(context: StyleContext): Rule {
  const { fontColor, fontSize, buttonBackgroundColor } = context.settings;
  const ground = backgroundUnder(context);
  // The colour of buttons may be too dark, or too light, for a text.
  const canBeCompared = buttonBackgroundColor !== undefined && ground !== undefined;
  // Without a known ground the button colour is used as it is; without a button colour, `color` is
  // undefined.
  const active = {
    color: canBeCompared ? readableShade(buttonBackgroundColor, ground) : buttonBackgroundColor,
  };
  // The last selector has no space after `&`: it needs the card class on the tabs element itself,
  // and this extra class lets it outrank `active`.
  return {
    [`& ${kit.tabs}`]: {
      color: "inherit",
      fontFamily: "inherit",
      fontSize: "inherit",
      [`& ${kit.tabsBar}:before`]: { borderColor: rgba(fontColor, 0.2) },
      [`& ${kit.tab}, & ${kit.moreTabs}`]: { color: smartColor(context) },
      [`& ${kit.moreTabs}:disabled`]: { opacity: 0.4 },
      [`& ${kit.tab}`]: { height: 48, padding: "0 0.25em", lineHeight: "48px", fontSize },
      [`& ${kit.tab}:hover, & ${kit.tab}:active`]: active,
      [`& ${kit.tab}${kit.activeTab} ${kit.tabText}`]: active,
      [`& ${kit.addTab}:hover`]: { ...active, borderColor: buttonBackgroundColor },
      [`& ${kit.tabsInk}`]: { background: buttonBackgroundColor },
      [`&${kit.cardTabs} ${kit.tab}${kit.activeTab} ${kit.tabText}`]: {
        color: smartColor(context, "buttonBackgroundColor"),
      },
    },
  };
}

export default tabs;

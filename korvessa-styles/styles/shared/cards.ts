import { fontFor } from "korvessa-styles/styles/building-blocks";
import button from "korvessa-styles/styles/shared/button";
import modalOverlayMenu from "korvessa-styles/styles/shared/modal-overlay-menu";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";

/** Whether people have given the widget's buttons a look of their own. */
const hasOwnButtons = ({ userSettings }: StyleContext): boolean =>
  Object.entries(userSettings).some(([name, value]) => name.startsWith("button") && value);

/**
 * What cards inside the element that has this rule take from its settings; how they are laid out stands in
 * korvessa-styles/base/cards.css. What a page needs around its cards stands in "@global": a list widget hands it on in
 * its own.
 */
export function cards(context: StyleContext): Rule & Readonly<{ "@global": Rule }> {
  const { settings, userSettings } = context;
  return {
    "--portrait": userSettings.portraitShape,
    "@global": {
      ".group-layout": {},
      ".flexcard": { color: "inherit" },
      // Headings of the page and of widgets have looks of their own.
      ".flexcard .flexcard_title": {
        margin: 0,
        color: "inherit",
        fontFamily: "var(--font)",
        fontSize: "var(--text-l)",
        fontWeight: "600",
        lineHeight: "1.35",
      },
    },
    "& .flexcard": {
      backgroundColor: backgroundUnder(context),
      borderRadius: settings.borderRadius && `calc(2 * ${settings.borderRadius})`,
      color: smartColor(context),
      fontFamily: settings.fontFamily,
      fontSize: settings.fontSize,
      borderColor: userSettings.borderColor,
      borderStyle: userSettings.borderStyle,
      borderWidth: userSettings.borderWidth,
      "& .flexcard_title": {
        ...fontFor("subheading", userSettings),
        color: userSettings.subheadingFontColor,
      },
      "&.m-link:hover": { backgroundImage: "linear-gradient(var(--tint), var(--tint))" },
    },
    ...(hasOwnButtons(context) && { "& .flexcard_membership .button": { extend: button(context).button } }),
    "& .flexcard_actions .button": { borderColor: "transparent" },
    ...modalOverlayMenu(context),
  };
}

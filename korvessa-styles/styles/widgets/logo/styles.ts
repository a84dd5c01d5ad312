import { borderOf, marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import { child, flexCenter, minWidth } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

/** The community's logo in a box of its own. */
const logo = ({ settings, userSettings }: StyleContext): SheetDefinition => ({
  "@global": {
    ".group-layout": minWidth(variables.mediaSizes.tablet, {
      // There the page's head shows it already.
      "&.page-system-login .group-content .widget-logo": { display: "none" },
    }),
  },
  section: {
    ...flexCenter(),
    ...marginOf(settings),
    position: "relative",
    zIndex: "5",
    width: settings.widgetWidth,
    textAlign: settings.alignment,
    // Heads of pages are coloured themselves, so only a box that somebody has asked for is seen in them.
    ".group-header &, .group-desktop-navigation &": {
      "& > *": { background: userSettings.backgroundColor ?? "transparent" },
    },
    ".group-desktop-navigation &": {
      marginTop: 0,
      ...child(".image", { height: "52px" }),
    },
  },
  container: {
    ...paddingOf(settings),
    ...borderOf(settings),
    width: settings.contentWidth,
    backgroundColor: settings.backgroundColor,
  },
  image: { display: "block", maxWidth: settings.contentMaxWidth, maxHeight: "100%", objectFit: "contain" },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(logo);

/*
 * Builds the sheet of the site's menu: a row of links that wraps when space runs out, with the
 * shared dropdown for pages below a link. Grounds come straight from the settings, while text
 * colours go through smartColor together with the ground they stand on. The dropdown's classes are
 * spread last, so they replace any of the same name above.
 */
import { backgroundOf, boxOf, contentBoxOf, fontOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { ON_ACCENT } from "korvessa-styles/styles/look";
import { alignToFlex, buttonReset } from "korvessa-styles/styles/mixins";
import { dropdown } from "korvessa-styles/styles/shared/dropdown";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** The site's pages in a row; those that belong together open below one of them. */
function navigation(context: StyleContext): SheetDefinition {
  const { settings, userSettings } = context;
  // Each ground is used twice, as the background and as baseColor for the text on it. Changing
  // only one of the two would choose the text colour for a ground that is not there.
  const { activeBackgroundColor, activeFontColor, backgroundColorHover, fontColorHover } = settings;
  // The container takes maxHeight from userSettings, so the default of 80px does not limit it. In
  // the link, hover and m-active weigh the same in CSS, and the later one wins: an active link
  // keeps its active colours under the pointer, which would change if the two rules swapped
  // places.
  return {
    "@global": { ".group-layout": {} },
    section: { ...backgroundOf(settings), ...boxOf(settings), ...fontOf(settings), boxSizing: "border-box" },
    container: {
      ...contentBoxOf(settings),
      // A menu of several lines would run over what stands above and below it.
      ...heightsOf({ ...settings, maxHeight: userSettings.maxHeight }),
      display: "flex",
      alignItems: "center",
      justifyContent: alignToFlex(settings.alignment),
    },
    list: {
      display: "flex",
      flexWrap: "wrap",
      justifyContent: alignToFlex(settings.alignment),
      gap: 4,
      minWidth: 0,
      margin: 0,
      padding: 0,
      listStyle: "none",
    },
    item: { position: "relative", minWidth: 0, overflowWrap: "anywhere" },
    link: {
      ...buttonReset(),
      display: "flex",
      alignItems: "center",
      gap: 6,
      padding: "0.75em 1em",
      borderRadius: 3,
      color: smartColor(context),
      font: "inherit",
      textDecoration: "none",
      cursor: "pointer",
      "&:hover, &:focus-visible": {
        backgroundColor: backgroundColorHover,
        color: smartColor(context, "fontColorHover", {
          baseColor: backgroundColorHover,
          colorThemeSetting: fontColorHover,
        }),
      },
      "&.m-active": {
        backgroundColor: activeBackgroundColor,
        color: smartColor(context, "activeFontColor", {
          baseColor: activeBackgroundColor,
          colorThemeSetting: activeFontColor,
          ...ON_ACCENT,
        }),
      },
    },
    ...dropdown(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(navigation);

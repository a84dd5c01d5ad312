/*
 * Styles a bar with text, buttons, game activities and a way to close it, and rearranges it on
 * narrow screens through rules under the global layout. Settings are read from parts, which is the
 * context unless a caller gives something else; the shared button is built only when parts has
 * none.
 */
import { backgroundOf, boxOf, contentBoxOf, fontOf } from "korvessa-styles/styles/building-blocks";
import { child, flexCenter } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/**
 * Both queries match at 400 pixels or less, so the text stays hidden there as well. A flex basis
 * of 100% gives each button a row of its own, which works because the button row may wrap.
 */
const onNarrowScreens: Rule = {
  "@media (max-width: 600px)": {
    ...child(".text", { display: "none" }),
    ...child(".gameActivities", {
      justifyContent: "flex-start",
      paddingLeft: 0,
      "& .gameActivities_text": { justifyContent: "flex-start", width: "100%", textAlign: "left" },
      "& .gameActivities_text + .gameActivities_text": { marginTop: 10, marginLeft: 0 },
    }),
  },
  "@media (max-width: 400px)": {
    ...child(".button", { flex: "1 1 100%" }),
    "&.promptButtons-3 .appleButton, &.promptButtons-3 .googleButton": {
      clear: "both",
      flex: "1 1 100%",
      width: "100%",
    },
  },
};

/** A bar that invites to sign in, to open the app, or to earn points. */
function prompt(
  context: StyleContext,
  parts: Parts<{ button: SheetWith<"button"> }> = context,
): SheetDefinition {
  const { settings, theme } = parts;
  const { borderWidth, borderStyle, borderColor } = settings;
  const { button } = parts.button ?? standardButton(context);
  const color = smartColor(parts, "fontColor", { colorThemeSetting: settings.fontColor });
  // Shared by buttons and activities, which grow into the free room. The activities' 50 of left
  // padding equals the close button's width, which keeps their text in the middle of the bar.
  const row = { ...flexCenter(), flexWrap: "wrap", flexGrow: 1 };
  // Only the lower edge of the section gets a line: a borderWidth of 1px becomes 0 0 1px 0, so it
  // must be a single value. If it is missing it is passed on as it is, and no string with
  // undefined in it arises.
  return {
    "@global": { ".group-layout": { "& .widget-prompt": onNarrowScreens } },
    "@preview": { borderWidth },
    section: {
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...fontOf(settings),
      height: "auto",
      borderWidth: borderWidth && `0 0 ${borderWidth} 0`,
      borderStyle,
      borderColor,
      color: smartColor(parts),
      fontWeight: theme.fontWeight,
    },
    container: { ...contentBoxOf(settings), ...flexCenter() },
    buttons: { ...row, rowGap: 8 },
    button: { extend: button, margin: "0 10px" },
    signInButton: { extend: button },
    closeButton: {
      flex: "none",
      width: 50,
      color,
      fontSize: 18,
      lineHeight: "40px",
      textAlign: "center",
      cursor: "pointer",
    },
    gameActivities: {
      ...row,
      paddingLeft: 50,
      "& .gameActivities_icon": { marginRight: 8, color, fontSize: 18 },
      "& .gameActivities_text": { display: "inline-flex", alignItems: "center", color },
      "& .gameActivities_text + .gameActivities_text": { marginLeft: 15 },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(prompt);

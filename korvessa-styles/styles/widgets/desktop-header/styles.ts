/*
 * Builds the header for wide screens: a top strip, then the logo and navigation, with admin
 * buttons, the notification bell and the account menu. desktopHeader first settles the ground,
 * meaning the colour behind the header, and from it one text colour. That colour is handed to
 * navigation, notifications and account, which use it for their hover tints, and to stripOn, which
 * picks a strip it can be read on. Their parts and those of the shared dropdown are then spread
 * into one sheet.
 */
import {
  backgroundOf,
  columnSidesOf,
  contentBoxOf,
  fontFor,
  fontOf,
  marginOf,
} from "korvessa-styles/styles/building-blocks";
import { ON_ACCENT } from "korvessa-styles/styles/look";
import { buttonReset } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { dropdown } from "korvessa-styles/styles/shared/dropdown";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff, smartColor, whenOpaque } from "korvessa-styles/styles/utils/helpers";
import { isDark, readableShade } from "korvessa-utilities/common/color";
import { darken, lighten, rgba } from "korvessa-vendor/polished";

/** The links to the event's pages. */
function navigation(context: StyleContext, color: string): SheetDefinition {
  // color has to be a colour that polished can parse, since rgba makes the hover tint from it; a
  // CSS variable would make it throw. The link's own text may differ from it, as a linkFontColor
  // set by the user goes first.
  const { settings } = context;
  // The side padding of a link grows with the page between its two bounds. At 1024 pixels 2.34vw -
  // 16px is just under 8, so 8px holds; at 1200 it is about 12px; near 1366 it reaches 16px, which
  // is 1em at a 16px font. In the active link ON_ACCENT is spread last, so its options win over
  // those written before it.
  return {
    navigation: {
      display: "flex",
      flexWrap: "wrap",
      justifyContent: "flex-end",
      gap: 4,
      margin: "0 0 0 auto",
      padding: 0,
      listStyle: "none",
    },
    navigationItem: { position: "relative" },
    navigationLink: {
      ...buttonReset(),
      display: "block",
      // On tablets they move together before they need a second row.
      padding: "0.75em clamp(8px, 2.34vw - 16px, 1em)",
      borderRadius: 3,
      ...fontFor("link", settings),
      color: context.userSettings.linkFontColor ?? color,
      textDecoration: "none",
      cursor: "pointer",
      "&:hover, &:focus-visible": { backgroundColor: rgba(color, 0.08) },
      "&.m-active": {
        backgroundColor: settings.activeBackgroundColor,
        color: smartColor(context, "activeFontColor", {
          baseColor: settings.activeBackgroundColor,
          colorThemeSetting: settings.activeFontColor,
          ...ON_ACCENT,
        }),
      },
    },
  };
}

/** The bell, with how many notifications are new. */
const notifications = (color: string): SheetDefinition => ({
  notifications: {
    position: "relative",
    display: "flex",
    alignItems: "center",
    justifyContent: "center",
    width: 36,
    height: 36,
    borderRadius: "50%",
    color: "inherit",
    fontSize: 16,
    textDecoration: "none",
    "&:hover": { backgroundColor: rgba(color, 0.08) },
  },
  count: {
    position: "absolute",
    top: 2,
    left: 18,
    boxSizing: "border-box",
    minWidth: 16,
    height: 16,
    padding: "0 4px",
    borderRadius: 8,
    backgroundColor: "var(--accent)",
    color: "var(--on-accent)",
    fontSize: 10,
    fontWeight: "700",
    lineHeight: "16px",
    textAlign: "center",
  },
});

/** The member's picture and name, below which their menu opens. */
function account({ settings }: StyleContext, color: string): SheetDefinition {
  // The relative position makes the account the box against which an absolutely placed menu is
  // measured. buttonReset comes first in accountButton so that the padding, font and colour after
  // it hold.
  return {
    account: { position: "relative" },
    accountButton: {
      ...buttonReset(),
      display: "flex",
      alignItems: "center",
      gap: 8,
      minHeight: 36,
      padding: "0 8px",
      borderRadius: "var(--radius)",
      color: "inherit",
      font: "inherit",
      cursor: "pointer",
      "&:hover": { backgroundColor: rgba(color, 0.08) },
      "& .portrait": {
        width: 24,
        height: 24,
        borderRadius: settings.portraitShape,
        fontSize: 10,
        objectFit: "cover",
      },
    },
  };
}

/** The colour of the texts: what people have chosen, else one that can be read on a medium colour too. */
function inkOn(ground: string | undefined, context: StyleContext): string {
  const ink = smartColor(context);
  // Holds the chosen colour itself, not a boolean. The user's own value hides the inherited one
  // unless it is null or undefined, and an empty string counts as no choice.
  const isChosen = context.userSettings.fontColor ?? context.userInheritedSettings.fontColor;
  // A chosen colour is kept even where it is hard to read. Otherwise the ink is shaded to suit the
  // ground, and if whenOpaque yields nothing, as it may without a ground, the plain ink stays.
  return isChosen ? ink : (whenOpaque(ground, () => readableShade(ink, String(ground))) ?? ink);
}

/** Where the usual strip would wash out what is written on it, it is set off to the other side. */
function stripOn(ground: string, color: string): string {
  const strip = setOff(ground, 0.04, 0.06);
  // readableShade serves as a test here: if it hands the text colour back unchanged, that colour
  // can be read on the strip.
  if (readableShade(color, strip) === color) return strip;
  // The strip moves away from the text in lightness. On a ground of #808080 dark text gets a strip
  // of #8f8f8f, and light text one of #767676.
  return isDark(color) ? lighten(0.06, ground) : darken(0.04, ground);
}

/** The site's header on wide screens: a strip with what concerns the member, below it the logo and the navigation. */
function desktopHeader(context: StyleContext): SheetDefinition {
  const { settings } = context;
  // Without a background of its own the header is judged by what lies under it. This may still
  // give nothing, so the strip's background is guarded below by ground &&.
  const ground = settings.backgroundColor ?? backgroundUnder(context);
  // Must follow ground, and goes before the parts below, which all take this one colour.
  const color = inkOn(ground, context);
  // One button rule dresses the admin actions, the reconnect button and the sign-in button, so
  // these stay alike.
  const { button } = standardButton(context);
  // In the container columnSidesOf comes after contentBoxOf, so its side spacing wins. The
  // vertical padding is put on the header row instead, which leaves the strip with its own 2px.
  // The logo's height falls back to the inherited setting when this widget has none.
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...backgroundOf(settings),
      ...marginOf(settings),
      ...fontOf(settings),
      position: "relative",
      width: settings.widgetWidth,
      color,
    },
    container: {
      ...contentBoxOf(settings),
      display: "flex",
      alignItems: "center",
      gap: 20,
      boxSizing: "border-box",
      ...columnSidesOf(context),
      "& > nav": { marginLeft: "auto" },
    },
    topStrip: {
      padding: "2px 0",
      backgroundColor: ground && stripOn(ground, color),
      fontSize: calc(`${settings.fontSize} - 2`),
      "& .topStrip_help": {
        color: "inherit",
        textDecoration: "none",
        cursor: "pointer",
        "&:hover": { textDecoration: "underline" },
      },
      "& .topStrip_user": { display: "flex", alignItems: "center", gap: 10, marginLeft: "auto" },
    },
    header: { paddingTop: settings.paddingTop, paddingBottom: settings.paddingBottom },
    logo: {
      flex: "none",
      color: "inherit",
      fontFamily: "var(--font-heading)",
      fontSize: "var(--text-xl)",
      fontWeight: "700",
      textDecoration: "none",
      "& img": {
        display: "block",
        width: settings.logoWidth,
        height: settings.logoHeight ?? context.inheritedSettings.logoHeight,
        maxWidth: "100%",
        objectFit: "contain",
      },
    },
    adminControls: { display: "flex", flexWrap: "wrap", gap: 6, "& .adminControls_action": button },
    reconnectButton: { extend: button, marginLeft: 6 },
    signInButton: { extend: button },
    ...navigation(context, color),
    ...notifications(color),
    ...account(context, color),
    ...dropdown(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(desktopHeader);

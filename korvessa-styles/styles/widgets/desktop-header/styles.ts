import {
  backgroundOf,
  contentBoxOf,
  fontFor,
  fontOf,
  marginOf,
} from "korvessa-styles/styles/building-blocks";
import { buttonReset } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import dropdown from "korvessa-styles/styles/shared/dropdown";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, setOff, smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** The site's header on wide screens: a strip with what concerns the member, below it the logo and the navigation. */
function desktopHeader(context: StyleContext): SheetDefinition {
  const { settings } = context;
  const ground = settings.backgroundColor ?? backgroundUnder(context);
  const color = smartColor(context);
  const { button } = standardButton(context);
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
      paddingRight: settings.paddingRight,
      paddingLeft: settings.paddingLeft,
    },
    topStrip: {
      padding: "6px 0",
      backgroundColor: ground && setOff(ground, 0.04, 0.06),
      fontSize: calc(`${settings.fontSize} - 2`),
      "& .topStrip_help": {
        color: "inherit",
        textDecoration: "none",
        "&:hover": { textDecoration: "underline" },
      },
      "& .topStrip_user": { display: "flex", alignItems: "center", gap: 10, marginLeft: "auto" },
    },
    header: { paddingTop: settings.paddingTop, paddingBottom: settings.paddingBottom },
    logo: {
      flex: "none",
      "& img": {
        display: "block",
        width: settings.logoWidth,
        height: settings.logoHeight ?? context.inheritedSettings.logoHeight,
        maxWidth: "100%",
        objectFit: "contain",
      },
    },
    adminControls: { display: "flex", flexWrap: "wrap", gap: 6, "& .adminControls_action": button },
    reconnectButton: { extend: button },
    signInButton: { extend: button },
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
      padding: "0.75em 1em",
      borderRadius: 3,
      ...fontFor("link", settings),
      color,
      textDecoration: "none",
      cursor: "pointer",
      "&:hover, &:focus-visible": { backgroundColor: rgba(color, 0.08) },
      "&.m-active": {
        backgroundColor: settings.activeBackgroundColor,
        color: smartColor(context, "activeFontColor", {
          baseColor: settings.activeBackgroundColor,
          colorThemeSetting: settings.activeFontColor,
        }),
      },
    },
    account: { position: "relative" },
    accountButton: {
      ...buttonReset(),
      display: "flex",
      alignItems: "center",
      gap: 8,
      color: "inherit",
      font: "inherit",
      cursor: "pointer",
      "& img": { width: 24, height: 24, borderRadius: settings.portraitShape, objectFit: "cover" },
    },
    ...dropdown(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(desktopHeader);

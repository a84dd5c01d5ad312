import { backgroundOf, fontFor, marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import { focusRing } from "korvessa-styles/styles/look";
import { buttonReset, child, flexCenter } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { cards } from "korvessa-styles/styles/shared/cards";
import standardOverlayMenu from "korvessa-styles/styles/shared/modal-overlay-menu";
import notifications from "korvessa-styles/styles/shared/notifications";
import { requestInfo } from "korvessa-styles/styles/shared/request-info";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { localSettings, smartColor, whenOpaque } from "korvessa-styles/styles/utils/helpers";
import { url } from "korvessa-styles/styles/utils/url";
import { readableShade } from "korvessa-utilities/common/color";
import { rgba } from "korvessa-vendor/polished";

const SAFE_AREA = "env(safe-area-inset-top, 0px)";

/** The title's free space at its sides is computed from these widths. */
const iconOf = (width: number, order: number): Rule => ({
  ...buttonReset(),
  ...flexCenter(),
  position: "relative",
  flex: "none",
  order,
  width,
  height: 50,
  color: "inherit",
  fontSize: 20,
  cursor: "pointer",
  "&:focus-visible": { outlineOffset: -6 },
});

const DARK = "#222222";

/** The light text of the default settings, or a dark one where people have chosen a light ground or a medium one. */
type TextColor = "fontColor" | "headingFontColor" | "menuFontColor" | "subheadingFontColor";

const textOn = (context: StyleContext, key: TextColor, ground = context.settings.backgroundColor): string =>
  smartColor(context, key, {
    baseColor: ground,
    lightColor: context.settings[key] ?? "#ffffff",
    darkColor: whenOpaque(ground, () => readableShade(DARK, String(ground))) || DARK,
  });

/** What slides in from the side and lies over the page. */
function menu(context: StyleContext): SheetDefinition {
  const { settings } = context;
  const hasPicture = settings.menuBackgroundImage !== "none";
  const colorOf = (key: TextColor) =>
    hasPicture ? settings[key] : textOn(context, key, settings.menuBackgroundColor);
  const menuFontColor = colorOf("menuFontColor");
  return {
    navigation: {
      ...paddingOf(settings),
      position: "fixed",
      top: `calc(50px + ${SAFE_AREA})`,
      bottom: 0,
      left: 0,
      zIndex: 201,
      boxSizing: "border-box",
      width: "min(320px, 85vw)",
      overflowY: "auto",
      overscrollBehavior: "contain",
      backgroundColor: settings.menuBackgroundColor,
      backgroundImage: settings.menuBackgroundImage === "none" ? "none" : url(settings.menuBackgroundImage),
      backgroundSize: settings.menuBackgroundSize,
      backgroundRepeat: settings.menuBackgroundRepeat,
      ...focusRing(menuFontColor ?? "currentcolor"),
      color: menuFontColor,
      textAlign: settings.alignment,
      animation: "slide-in 0.2s ease",
      "& > *": { marginBottom: "var(--space-5)" },
      "&:focus": { outline: "none" },
    },
    navigationBackdrop: {
      position: "fixed",
      inset: `calc(50px + ${SAFE_AREA}) 0 0`,
      zIndex: 200,
      background: "rgb(0 0 0 / 45%)",
    },
    navigationList: { margin: 0, padding: 0, listStyle: "none" },
    navigationLink: {
      ...fontFor("menu", settings),
      display: "flex",
      alignItems: "center",
      gap: 12,
      boxSizing: "border-box",
      minHeight: 44,
      paddingBlock: 8,
      borderBottom: `1px solid ${rgba(menuFontColor, 0.15)}`,
      color: menuFontColor,
      textDecoration: "none",
      "&.m-active": { fontWeight: "700", boxShadow: "inset 3px 0 0 var(--accent)", paddingLeft: 12 },
      "&:hover": { textDecoration: "none", background: "var(--tint)" },
      "& i": { flex: "none", width: "1.5em", textAlign: "center" },
    },
    navigationHeading: {
      ...fontFor("subheading", settings),
      fontSize: localSettings(context, "subheadingFontSize"),
      margin: "15px 0 5px",
      color: colorOf("subheadingFontColor"),
    },
  };
}

/** The bar at the top of pages on phones, with the page's actions and the site's menu. */
function mobileHeader(context: StyleContext): SheetDefinition {
  const { settings } = context;
  const { "@global": aroundCards, ...card } = cards(context);
  return {
    "@global": aroundCards,
    section: {
      ...backgroundOf(settings),
      ...marginOf(settings),
      position: "sticky",
      top: 0,
      // Menus that cover the whole screen lie above it.
      zIndex: 198,
      width: settings.widgetWidth,
      // Phones draw their clock over the page.
      paddingTop: SAFE_AREA,
      ...focusRing(textOn(context, "fontColor")),
      color: textOn(context, "fontColor"),
      fontFamily: settings.fontFamily,
      fontSize: settings.fontSize,
      // The open menu begins below the bar, which must not have left with a part of the page.
      "&.expanded": {
        paddingTop: `calc(50px + ${SAFE_AREA})`,
        ...child(".header", {
          ...backgroundOf(settings),
          position: "fixed",
          inset: "0 0 auto",
          zIndex: 202,
          boxSizing: "border-box",
          height: `calc(50px + ${SAFE_AREA})`,
          paddingTop: SAFE_AREA,
        }),
      },
    },
    container: { position: "relative" },
    header: { display: "flex", alignItems: "center", height: 50 },
    headerIcon: iconOf(50, 1),
    offlineIndicator: iconOf(65, 2),
    title: {
      ...fontFor("heading", settings),
      // Headings on pages may be higher than the bar.
      fontSize: localSettings(context, "headingFontSize"),
      flex: "1 1",
      order: 3,
      minWidth: 0,
      margin: 0,
      overflow: "hidden",
      color: textOn(context, "headingFontColor"),
      textAlign: "center",
      textOverflow: "ellipsis",
      whiteSpace: "nowrap",
    },
    search: iconOf(50, 4),
    notifications: iconOf(50, 5),
    actions: {
      extend: standardOverlayMenu(context),
      display: "flex",
      alignItems: "center",
      gap: 10,
      // As high as with the menu, which not every page has.
      minHeight: 50,
      padding: "0 15px 10px",
      "&:empty:not(.m-awaited)": { display: "none" },
      "&:has(> .not-there)": { display: "none" },
      // Two buttons and the menu stand in one line also on small phones.
      "& > a": { paddingInline: 10 },
      // Green would not be read on most colours of the bar.
      "& .membership_status": { color: "inherit" },
      // Each control decides by itself whether it is for the reader.
      "& .modalOverlayTrigger:has(+ .modalOverlayMenu > .modalOverlayMenu_list:first-child:empty)": {
        display: "none",
      },
    },
    ...standardButton(context),
    // It opens in a dialog, whose ground is the page's and not the header's.
    ...requestInfo(context, { ...context, forms: {} }),
    notificationsWrapper: { extend: [card, notifications(context).notificationsWrapper] },
    ...menu(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(mobileHeader);

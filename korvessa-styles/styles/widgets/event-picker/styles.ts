/*
 * Lists other events as links, either as rows with logo, name, date and place or as a banner with
 * the name laid over it. Section and container are taken from the shared flex list, and the rest
 * is drawn here from the settings. Each link is positioned relatively, which is what holds a
 * banner's name to its own picture.
 */
import { fontFor } from "korvessa-styles/styles/building-blocks";
import { flexListStyles } from "korvessa-styles/styles/shared/flexlist";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** Behind a name on a picture. */
const VEIL = "rgba(0, 0, 0, 0.65)";

/** The other events of an account, as rows or as banners. */
function eventPicker(context: StyleContext): SheetDefinition {
  // A name starts from the heading look, two above the normal font size, held in extend. The
  // subheading font and colour are then read from userSettings, not from settings, so that only
  // what the user set is laid over it.
  const { settings, userSettings } = context;
  // An item sets its border width to 0 before its bottom width, as the other order would wipe the
  // line out. The last item drops its line, so three events have two lines between them.
  const { borderWidth, borderStyle, borderColor, borderRadius, fontSize } = settings;
  const flexList = flexListStyles(context);
  // Date and location share this one object, so a change here reaches both.
  const detail = { marginTop: 4, fontSize: calc(`${fontSize} - 1`), opacity: 0.8, "& i": { marginRight: 6 } };
  // The hover tint needs a colour that polished can parse, so smartColor must not give a CSS
  // variable here. On banners the name's 8px borders have the veil's colour and stand in for
  // vertical padding. backgroundClip keeps the background out from under them: two layers of 0.65
  // would add up to about 0.88 and show as darker bands.
  return {
    "@global": { ".group-layout": {} },
    section: { extend: flexList.section, minHeight: settings.minHeight, maxHeight: settings.maxHeight },
    container: { extend: flexList.container },
    list: { margin: 0, padding: 0, listStyle: "none" },
    item: {
      borderWidth: 0,
      borderBottomWidth: borderWidth,
      borderStyle,
      borderColor,
      "&:last-child": { borderBottomWidth: 0 },
      "& a": {
        position: "relative",
        display: "flex",
        alignItems: "center",
        gap: 15,
        padding: "12px var(--edge)",
        color: "inherit",
        textDecoration: "none",
        "&:hover, &:focus-visible": { backgroundColor: rgba(smartColor(context), 0.05) },
      },
    },
    logo: {
      flex: "none",
      width: 64,
      height: 64,
      objectFit: "contain",
      // Logos are made for the header of their own event. Here a white one is seen by its edge.
      filter: "drop-shadow(0 0 1px var(--ink))",
    },
    info: { flex: "1 1", minWidth: 0, overflowWrap: "anywhere" },
    name: {
      extend: {
        ...fontFor("heading", settings),
        fontSize: calc(`${fontSize} + 2`),
        color: smartColor(context, "headingFontColor", { colorThemeSetting: settings.headingFontColor }),
      },
      ...fontFor("subheading", userSettings),
      color: userSettings.subheadingFontColor,
    },
    date: detail,
    location: detail,
    arrow: { flex: "none", fontSize: 24, opacity: 0.5 },
    banner: { display: "block", width: "100%", height: "auto", borderRadius },
    bannerName: {
      position: "absolute",
      right: "var(--edge)",
      bottom: 12,
      left: "var(--edge)",
      // More lines would run out of the picture. Borders hide the next one, which is seen under a padding.
      display: "-webkit-box",
      WebkitBoxOrient: "vertical",
      WebkitLineClamp: 2,
      overflow: "hidden",
      padding: "0 15px",
      border: `solid ${VEIL}`,
      borderWidth: "8px 0",
      backgroundColor: VEIL,
      backgroundClip: "padding-box",
      color: "#fff",
      overflowWrap: "anywhere",
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(eventPicker);

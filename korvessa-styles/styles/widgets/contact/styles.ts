/*
 * Lays out a picture or map and the venue's details as equal flexible columns of one row, and as a
 * column on pages up to the tabletM width. Names, texts and map links are styled twice: inside the
 * place panel they follow the theme, while the parts of the same names that stand alone have fixed
 * colours for the map's own window. The sheet is built from the context, where settings hold the
 * values in force and userSettings are asked first for the height.
 */
import { boxOf, contentBoxOf, frameOf } from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

const { colors, fonts, mediaSizes } = variables;

/** A venue's picture beside its place on a map. */
function contact(context: StyleContext): SheetDefinition {
  // The user's minHeight serves as a fixed height of the section on wide pages and as the flex
  // basis of the map on narrow ones. There the section's height is auto, so the map needs a basis
  // of its own, 300px if the user set none. The fallbacks use ??, so only null and undefined give
  // way to them.
  const { settings, userSettings } = context;
  // Order matters in the section: overflow comes after frameOf, so content stays clipped to the
  // box whatever the frame brings.
  return {
    "@global": {
      ".group-layout": {
        "& .widget-contact, & .widget-location": maxWidth(mediaSizes.tabletM, {
          height: "auto",
          ...child(".container", { flexDirection: "column" }),
          ...child(".map", { flexBasis: userSettings.minHeight ?? "300px" }),
        }),
      },
    },
    section: {
      ...boxOf(settings),
      height: userSettings.minHeight ?? settings.minHeight,
      backgroundColor: settings.backgroundColor,
      ...frameOf(context),
      overflow: "hidden",
    },
    container: {
      ...contentBoxOf(settings),
      position: "relative",
      display: "flex",
      height: "100%",
      overflow: "hidden",
    },
    image: {
      flex: "1 1",
      maxWidth: mediaSizes.tabletM,
      overflow: "hidden",
      "& img": { display: "block", width: "100%", height: "100%", objectFit: "cover" },
    },
    map: { flex: "1 1" },
    place: {
      flex: "1 1",
      display: "flex",
      flexDirection: "column",
      alignItems: "center",
      justifyContent: "center",
      gap: "var(--space-2)",
      boxSizing: "border-box",
      padding: "var(--space-5)",
      color: smartColor(context),
      fontStyle: "normal",
      textAlign: "center",
      overflowWrap: "anywhere",
      "& i": { color: "var(--accent)", fontSize: 32 },
      ...child(".infoName", { color: "inherit", fontSize: "var(--text-l)", fontWeight: 600 }),
      ...child(".infoText", { color: "var(--quiet)", fontSize: "var(--text-m)" }),
      ...child(".mapLink", { color: linkColor(context), fontSize: "var(--text-m)" }),
    },
    // The map's window is white whatever the theme is.
    infoContent: { maxWidth: 200, fontFamily: fonts.openSans, textAlign: "center" },
    infoName: { color: colors.black, fontSize: 15 },
    infoText: { color: "#888", fontSize: 12 },
    mapLink: {
      color: colors.blue,
      fontSize: 9,
      textDecoration: "none",
      "&:hover": { textDecoration: "underline" },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(contact);

/*
 * Builds the rules of a row of links for four themes. The section carries the background and the
 * outer box, the container the content's width and heights, and the list in it the font that its
 * items inherit.
 */
import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  fontFor,
  heightsOf,
} from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Links in a row. */
const links = (context: StyleContext): SheetDefinition => {
  // Most helpers need the settings alone, but columnSidesOf reads userSettings, and linkColor
  // takes the whole context.
  const { settings, userSettings } = context;
  // The list's margin of -1em takes back the 1em padding of the outermost items, so that the first
  // link starts at the container's edge: at 16px, 16px out and 16px in. Change both together.
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...clearfix(),
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...columnSidesOf({ userSettings }),
    },
    container: {
      ...contentBoxOf(settings),
      ...heightsOf(settings),
      overflow: "hidden",
      textAlign: settings.alignment,
    },
    links: {
      ...fontFor("link", settings),
      display: "inline-block",
      // The outer items' free space.
      margin: "0 -1em",
      padding: 0,
      listStyle: "none",
    },
    listItem: { display: "inline-block", maxWidth: "100%", padding: "0 1em", overflowWrap: "anywhere" },
    link: { color: linkColor(context), "&:hover": { textDecoration: "underline" } },
    linkName: {},
  };
};

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(links);

/*
 * Draws the box for an embedded Facebook page or post, with the embed's outer div centred and at
 * most 660 pixels wide. It is exported under its own name, with its three parts in the type, so
 * that the post widget can build on it.
 */
import { backgroundOf, boxOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

/** The box around an embedded page or post. */
export const facebookEmbed = ({
  settings,
}: StyleContext): SheetWith<"@global" | "section" | "container"> => ({
  "@global": { ".group-layout": {} },
  section: { ...backgroundOf(settings), ...boxOf(settings), height: "auto" },
  container: {
    ...contentBoxOf(settings),
    position: "relative",
    "& > div": { height: "100%", maxWidth: 660, margin: "auto" },
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(facebookEmbed);

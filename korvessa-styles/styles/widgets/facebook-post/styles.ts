/*
 * Reuses the page embed's sheet for a single post and changes only the container's height.
 */
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { facebookEmbed } from "korvessa-styles/styles/widgets/facebook-page/styles";

function facebookPost(context: StyleContext): SheetDefinition {
  const embed = facebookEmbed(context);
  // height has to follow the spread to replace what the container brought. Both levels are copied,
  // so the sheet from facebookEmbed isn't changed.
  return { ...embed, container: { ...embed.container, height: "auto" } };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(facebookPost);

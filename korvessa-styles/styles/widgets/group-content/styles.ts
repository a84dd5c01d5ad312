/*
 * Takes the section of the plain group without rounded corners, but not its container. The
 * container written here is a flex row whose width and greatest width come from the settings for
 * the content, so groups inside it stand side by side.
 */
import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";

/** The main part of a page: a row of groups. */
const groupContent = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...group(context).section, borderRadius: "0" },
  container: {
    ...clearfix(),
    boxSizing: "border-box",
    display: "flex",
    width: context.settings.contentWidth,
    maxWidth: context.settings.contentMaxWidth,
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupContent);

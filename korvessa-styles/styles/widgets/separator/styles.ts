/*
 * Draws a line as a block of separatorHeight filled with the widget's background colour. Its own
 * margin and border are switched off, so at 5px the line is exactly 5px thick; the distance to its
 * neighbours comes from the section's margins, its greatest width from the container.
 */
import { marginOf } from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** A line. The widget's background colour is that of the line. */
const separator = ({ settings }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: { ...clearfix(), ...marginOf(settings) },
  container: { ...clearfix(), maxWidth: settings.contentMaxWidth },
  separator: {
    height: settings.separatorHeight,
    margin: "0",
    border: "none",
    backgroundColor: settings.backgroundColor,
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(separator);

/*
 * Builds the sheet of the files list from the widget's settings for box and colour, a heading rule
 * inside the container, and the styles of the list itself. A caller may hand in the heading or the
 * list styles ready-made; what it leaves out is built from the context.
 */
import { boxOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import { filesListStyles } from "korvessa-styles/styles/shared/files-list";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Files and videos that belong to what the page is about. */
function filesList(
  context: StyleContext,
  parts: Parts<{ fileListComponent: SheetDefinition; heading: Rule }> = context,
): SheetDefinition {
  // The list styles are spread last, so a section or container among them would replace the one
  // written here.
  const { settings } = parts;
  return {
    section: { ...boxOf(settings), ...ownTextOf(context), backgroundColor: settings.backgroundColor },
    container: {
      ...contentBoxOf(settings),
      position: "relative",
      minHeight: settings.minHeight,
      maxHeight: settings.maxHeight,
      textAlign: settings.alignment,
      ...(parts.heading ?? standardHeading(context)),
    },
    ...(parts.fileListComponent ?? filesListStyles(context)),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(filesList);

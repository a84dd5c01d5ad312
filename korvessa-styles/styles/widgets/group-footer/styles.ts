/*
 * Extends the plain group's section into a full-width footer that disappears while it is empty.
 */
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";
import { rgba } from "korvessa-vendor/polished";

/** The end of a page, below a fine line. */
function groupFooter(context: StyleContext): SheetDefinition {
  // Only the upper edge is drawn: a width of 1px becomes "1px 0 0 0". The line is thinned to an
  // opacity of 0.2, while the preview gets the colour unthinned.
  const { borderWidth, borderStyle, borderColor } = context.settings;
  const { section, ...rest } = group(context);
  // The :has condition looks for a child inside a container that is itself within a container;
  // without one, the whole footer is hidden.
  return {
    ...rest,
    section: {
      extend: section,
      width: "100%",
      zIndex: "10",
      borderWidth: `${borderWidth} 0 0 0`,
      borderStyle,
      borderColor: rgba(borderColor, 0.2),
      // Nobody has put anything into it yet.
      "&:not(:has([data-m=container] [data-m=container] > *))": { display: "none" },
    },
    "@preview": { borderWidth, borderColor },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupFooter);

/*
 * Builds on the plain group, but fixes the width of the section and of the groups inside its
 * container.
 */
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";

/**
 * Neither growing into free room nor giving way: if the widths add up to more than the row, they
 * are not squeezed.
 */
const keepsItsWidth = { flexGrow: 0, flexShrink: 0 };

/** Groups side by side, each as wide as it says itself. */
function groupColumns(context: StyleContext): SheetDefinition {
  const { section, container } = group(context);
  // The group's own global rules are not taken over, only its section and container.
  return {
    "@global": { ".group-layout": {} },
    section: { extend: section, ...keepsItsWidth },
    container: { extend: container, "& .group": keepsItsWidth },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupColumns);

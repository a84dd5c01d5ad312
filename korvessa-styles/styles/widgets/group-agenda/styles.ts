/*
 * Takes over the sheet of the plain group and changes only how its section is attached: as a base
 * to extend.
 */
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { group } from "korvessa-styles/styles/widgets/group/styles";

/** Where a page shows its agenda. */
function groupAgenda(context: StyleContext): SheetDefinition {
  const { section, ...rest } = group(context);
  // The rest keeps the container and the global rules of the group as they are.
  return { ...rest, section: { extend: section } };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(groupAgenda);

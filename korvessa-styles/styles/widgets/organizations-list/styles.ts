/*
 * Builds the sheet of the organisations list by joining three others: the flex list gives the
 * section and container, the cards add their rules inside the container, and the gallery's tiles
 * stand beside them.
 */
import { extendStyles } from "korvessa-styles/styles/mixins";
import { cards } from "korvessa-styles/styles/shared/cards";
import { flexListStyles } from "korvessa-styles/styles/shared/flexlist";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import { organizationTiles } from "korvessa-styles/styles/widgets/organizations-gallery/styles";

/** Organisations as cards in a list that is searched and scrolled, or as the tiles of a gallery. */
function organizationsList(
  context: StyleContext,
  card = cards(context),
  parts: Parts<{ flexList: SheetWith<"section" | "container"> }> = context,
): SheetDefinition {
  const flexList = parts.flexList ?? flexListStyles(context);
  // The cards' global rules belong at the top of the sheet, so they are taken out before the rest
  // is nested in the container.
  const { "@global": aroundCards, ...cardRules } = card;
  // The tiles get the context alone, so a flexList handed in through parts changes the section and
  // container but not them.
  return {
    "@global": extendStyles(aroundCards, { ".group-layout": {} }),
    section: {
      extend: flexList.section,
      "&.flexlist.widget-organizations-list .listing > .flex-block": { paddingTop: 0 },
    },
    container: { extend: [flexList.container, cardRules], "& .listing": { height: "100% !important" } },
    ...organizationTiles(context),
  };
}

// These are called with the context alone.
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme((context: StyleContext) =>
  organizationsList(context),
);

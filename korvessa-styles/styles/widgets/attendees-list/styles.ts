/*
 * Combines two shared sheets, the flex list and the cards, into the sheet of one widget. Both come
 * ready through parts or are built from the context; section and container then extend them and
 * add a few overrides.
 */
import { extendStyles, minWidth } from "korvessa-styles/styles/mixins";
import { cards } from "korvessa-styles/styles/shared/cards";
import { flexListStyles } from "korvessa-styles/styles/shared/flexlist";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import variables from "korvessa-styles/styles/variables";

type Sheets = {
  flexList: SheetWith<"section" | "container">;
  /**
   * The global rules are required because they are merged by themselves into those of the sheet.
   */
  card: Rule & Readonly<{ "@global": Rule }>;
};

/** People as cards, in a list that is searched and scrolled. */
function attendeesList(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const flexList = parts.flexList ?? flexListStyles(context);
  const card = parts.card ?? cards(context);
  // The extra classes on the section give its overrides more weight than a single class has. From
  // 501px on the cards lie at 100, so the card with the open menu needs the higher 199.
  return {
    "@global": extendStyles(card["@global"], { ".group-layout": {} }),
    section: {
      extend: flexList.section,
      "&.flexlist.widget-attendees-list": {
        "& .flex-item .flexcard_description": { display: "none" },
        "& .listing > .flex-block": { paddingTop: 0 },
        ...minWidth(calc(`${variables.mediaSizes.mobile} + 1`), { "& .flex-item": { zIndex: 100 } }),
        // A card's open menu covers the page with all other cards.
        "& .flex-item:has(.modalOverlayMenu:not(.m-hidden))": { zIndex: 199 },
      },
    },
    container: { extend: [flexList.container, card], "& .listing": { height: "100% !important" } },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(attendeesList);

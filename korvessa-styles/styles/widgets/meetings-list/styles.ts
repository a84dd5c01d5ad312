/*
 * Builds the sheet of an agenda that shows meetings as a list or in a calendar. The shared list,
 * calendar, card, heading and person sheets come from "parts" or, where missing, from their
 * standard functions, and are spread over section and container. Rules for the list depend on the
 * classes "flexlist" and "no-picker" on the section itself.
 */
import { extendStyles, minWidth } from "korvessa-styles/styles/mixins";
import { cards } from "korvessa-styles/styles/shared/cards";
import { flexListStyles } from "korvessa-styles/styles/shared/flexlist";
import standardHeading from "korvessa-styles/styles/shared/heading";
import standardPerson from "korvessa-styles/styles/shared/person";
import { rbcCalendarStyles } from "korvessa-styles/styles/shared/rbc-calendar";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { calc } from "korvessa-styles/styles/utils";
import { backgroundUnder, smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { darken } from "korvessa-vendor/polished";

/**
 * Shared sheets that can be handed in ready-made; without a second argument the context is
 * searched for them.
 */
type Sheets = {
  /**
   * Both rules are needed: one is extended by the section, the other by the container.
   */
  flexList: SheetWith<"section" | "container">;
  rbcCalendar: Rule;
  person: SheetDefinition;
  card: Rule & Readonly<{ "@global": Rule }>;
  heading: Rule;
};

/** While the agenda is scrolled its days stay at the top, and right below them the hours. */
const withoutDaySwitcher: Rule = {
  "& .dayband, & .flex-title": {
    position: "sticky",
    top: "-1px",
    boxSizing: "border-box",
    display: "flex",
    alignItems: "center",
    height: "53px",
  },
  "& .timeband, & .flex-heading": { position: "sticky", top: "51px" },
};

/** The agenda: meetings by day and hour, or in a calendar. */
function meetingsList(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  // Kept in a variable so that section and container draw on the same sheet and it is built only
  // once.
  const flexList = parts.flexList ?? flexListStyles(context);
  const { "@global": aroundCards, ...card } = parts.card ?? cards(context);
  // Without a picker, the day band sticks at -1px and is 53px high, so it ends at 52px; the hours
  // stick at 51px and overlap it by 1px, leaving no gap to see through. Change those numbers
  // together. The title's size is the user's own if set, otherwise the global one.
  return {
    "@global": extendStyles(aroundCards, { ".group-layout": {} }),
    section: {
      extend: flexList.section,
      "&.flexlist": {
        "& .listing, & :has(> .listing)": { height: "100% !important" },
        "& .flexcard_actions button": { padding: 0 },
      },
      "&.flexlist.no-picker": withoutDaySwitcher,
      "& .rbc-calendar": parts.rbcCalendar ?? rbcCalendarStyles(context),
      ...minWidth(calc(`${variables.mediaSizes.tablet} + 1`), {
        "& .dayswitcher ul li button:hover": {
          backgroundColor: darken(0.12, backgroundUnder(parts)),
          "& span, & small": { color: smartColor(parts) },
        },
      }),
    },
    container: {
      extend: [flexList.container, card],
      ...(parts.heading ?? standardHeading(context)),
      // As large as the titles of all pages.
      "& .flexlist_title": {
        fontSize: context.userSettings.headingFontSize ?? context.globalSettings.headingFontSize,
      },
    },
    ...(parts.person ?? standardPerson(context)),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(meetingsList);

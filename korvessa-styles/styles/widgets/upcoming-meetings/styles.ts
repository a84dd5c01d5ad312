/*
 * Puts together the list of upcoming meetings from three shared sheets: a flex list for the frame,
 * cards for the meetings and the look of a person. Each can be handed in through `parts` and is
 * otherwise built from the context. The widget's own rules for title, meta line, links and empty
 * state are then laid over the list and the cards.
 */
import { fontFor } from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { extendStyles } from "korvessa-styles/styles/mixins";
import { cards } from "korvessa-styles/styles/shared/cards";
import { flexListStyles } from "korvessa-styles/styles/shared/flexlist";
import standardPerson from "korvessa-styles/styles/shared/person";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

type Sheets = {
  person: SheetDefinition;
  /**
   * Only these two entries of the list's sheet are read here.
   */
  flexList: SheetWith<"section" | "container">;
  /**
   * Besides its own rules, a card brings global ones, which have to be kept apart from it.
   */
  card: Rule & Readonly<{ "@global": Rule }>;
};

/** The next meetings of the member, and how many more there are. */
function upcomingMeetings(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  const { settings } = parts;
  const { alignment, headingFontColor } = settings;
  const flexList = parts.flexList ?? flexListStyles(context);
  // The global rules are split off because the rest is extended into the container, while they
  // belong at the top of the sheet, merged there with those for the group layout.
  const { "@global": aroundCards, ...card } = parts.card ?? cards(context);
  return {
    "@global": extendStyles(aroundCards, { ".group-layout": {} }),
    section: { extend: flexList.section },
    container: {
      extend: [flexList.container, card],
      textAlign: alignment,
      "& .flexlist-umeetings_title": {
        ...fontFor("heading", settings),
        margin: 0,
        padding: "0 var(--edge)",
        color: smartColor(parts, "headingFontColor", { colorThemeSetting: headingFontColor }),
      },
      "& .flexlist-umeetings_meta": { padding: "0 var(--edge)" },
      "& .flexlist-umeetings_other": { margin: 0, color: "var(--quiet)" },
      "& .flexlist-umeetings_view-all": { color: linkColor(context), fontWeight: "600" },
      "& .flexlist-umeetings_empty": {
        padding: 30,
        textAlign: "center",
        "& > i": { marginBottom: 15, opacity: 0.45 },
        "& .flexlist-umeetings_title": { fontSize: settings.subheadingFontSize },
        "& .button": { marginTop: 15 },
      },
    },
    // The cards show who speaks.
    ...(parts.person ?? standardPerson(context)),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(upcomingMeetings);

/*
 * Styles a ranking in two areas: a podium for the first three and striped rows for the others. The
 * podium relies on the order of the elements, as it picks the places by nth-child and then moves
 * them with flex order. The rows are flex lines that become a small grid when the layout is
 * narrow. Heading and empty state may come from the caller, otherwise the shared ones are used.
 */
import { emptyState as standardEmptyState } from "korvessa-styles/styles/shared/empty-state";
import { gameColumn, gameContent, gameSection, textOnAccent } from "korvessa-styles/styles/shared/game";
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { backgroundUnder } from "korvessa-styles/styles/utils/helpers";
import { darken } from "korvessa-vendor/polished";

/** How much lower than the first the second and the third stand. */
const STEP = 48;

/** One of the first three on the podium, in the order in which the view draws them: the first in the middle. */
function podiumPlace(context: StyleContext): Rule {
  // Marks the first place: its picture border, its number and the crown have this colour. The
  // number's text colour is asked for again with it, since the one set for the secondary colour
  // may not fit.
  const { activeBackgroundColor } = context.settings;
  // The colour of the second and third place, set as the basis for each place and overridden for
  // the first. Flex order shows them as second, first, third while the elements keep their ranking
  // order. The container centres the places vertically: with boxes of equal height, 48px below the
  // first and 48px above the other two make equal outer heights, so the first stands exactly 48px
  // higher.
  const { secondary } = context.theme.colors;
  return {
    display: "flex",
    flexDirection: "column",
    maxWidth: 150,
    textAlign: "center",
    overflowWrap: "anywhere",
    "& img": { border: `3px solid ${secondary}`, borderRadius: "50%" },
    "& .fa-crown": { color: activeBackgroundColor, fontSize: 24 },
    "& .ranking-container": {
      position: "relative",
      display: "flex",
      justifyContent: "center",
      marginTop: -15,
    },
    "& .ranking": {
      width: 20,
      height: 20,
      marginLeft: 5,
      backgroundColor: secondary,
      borderRadius: "50%",
      ...textOnAccent(context, secondary),
      fontWeight: "bold",
      lineHeight: "20px",
    },
    "&:nth-child(1)": {
      order: 2,
      marginBottom: STEP,
      "& img": { borderColor: activeBackgroundColor },
      "& .ranking": {
        backgroundColor: activeBackgroundColor,
        ...textOnAccent(context, activeBackgroundColor),
      },
    },
    "&:nth-child(2)": { order: 1, marginTop: STEP },
    "&:nth-child(3)": { order: 3, marginTop: STEP },
  };
}

/** Where there is no room for both, the company stands below the name. */
const narrowRow: Rule = {
  display: "grid",
  gridTemplateColumns: "auto auto minmax(0, 1fr) auto",
  "& > *": { gridRow: "1 / span 2" },
  "& .name": { gridArea: "1 / 3" },
  "& .company": { gridArea: "2 / 3", paddingRight: 10, paddingLeft: 15 },
};

/** The first three on a podium, all others in rows below it. */
function gameLeaderboard(
  context: StyleContext,
  parts: Parts<{ heading: Rule; emptyState: SheetWith<"emptyState"> }> = context,
): SheetDefinition {
  // In the narrow grid the ranking, the avatar and the points span both lines in columns 1, 2 and
  // 4, while name and company share column 3, one in each line. The minmax(0, 1fr) lets that
  // column shrink below its longest word. In the wide row the same is done by minWidth 0, and name
  // and company divide equally what the others leave. The stripes fall on rows 1, 3, 5 and so on.
  return {
    "@global": {},
    section: gameSection(parts),
    container: gameColumn(parts, parts.heading ?? standardHeading(context)),
    heading: { marginBottom: 15, textAlign: "left" },
    content: { ...gameContent(parts), "& .empty": { padding: "15px 25px" } },
    topThreeContainer: {
      display: "flex",
      alignItems: "center",
      justifyContent: "space-evenly",
      padding: "10px 10px 15px",
      backgroundColor: darken(0.03, parts.settings.backgroundColor),
    },
    topThreeItem: podiumPlace(parts),
    allContainer: {
      display: "flex",
      flexDirection: "column",
      ...maxWidth("400px", child(".item", narrowRow)),
    },
    item: {
      display: "flex",
      flexWrap: "nowrap",
      alignItems: "center",
      padding: "5px 0",
      textAlign: "left",
      "&:nth-child(odd)": { backgroundColor: darken(0.05, backgroundUnder(parts)) },
      "& img": { display: "block", borderRadius: "50%" },
      "& .ranking": { width: 40, paddingLeft: 15 },
      "& .name, & .company": { flex: "1 1", minWidth: 0, overflowWrap: "anywhere" },
      "& .name": { paddingRight: 10, paddingLeft: 15 },
      "& .avatar": { maxWidth: "min-content" },
      "& .points": { width: 80, paddingRight: 30, textAlign: "right" },
    },
    ...(parts.emptyState ?? standardEmptyState(context)),
  };
}

/**
 * The podium and the rows are styled by the same function in the four themes; the differences come
 * in through settings and theme colours.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(gameLeaderboard);

/*
 * Styles a member's list of earned points in the shared game look: section, column and frame come
 * from the shared game rules, the rows are defined here. A row puts its label left and its points
 * right, and the points don't shrink when the label is long. Heading and empty state come from
 * parts if given; the empty state sheet is spread in last, so a rule in it would replace one of
 * the same name above.
 */
import { fontOf } from "korvessa-styles/styles/building-blocks";
import { emptyState as standardEmptyState } from "korvessa-styles/styles/shared/empty-state";
import { gameColumn, gameFrame, gameHeadings, gameSection } from "korvessa-styles/styles/shared/game";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import { darken } from "korvessa-vendor/polished";

/** What a member has earned points for. */
function scoreActivities(
  context: StyleContext,
  parts: Parts<{ emptyState: SheetWith<"emptyState">; heading: Rule }> = context,
): SheetDefinition {
  const { settings, theme } = parts;
  const { backgroundColor } = settings;
  // The line between rows is 5 points darker in lightness than the background, so white gives
  // #f2f2f2. Without a background colour there is nothing to darken, and the falsy value is passed
  // on as it is. The last row drops its line.
  return {
    "@global": {},
    section: gameSection(parts),
    container: gameColumn(parts, parts.heading ?? standardHeading(context)),
    content: { ...gameFrame(parts), padding: "5px 15px" },
    ...gameHeadings,
    item: {
      display: "flex",
      alignItems: "center",
      justifyContent: "space-between",
      columnGap: 10,
      padding: "8px 0",
      borderBottom: backgroundColor && `1px solid ${darken(0.05, backgroundColor)}`,
      ...fontOf(settings),
      color: smartColor(parts),
      textAlign: "left",
      "&:last-child": { borderBottom: "none" },
      "& .label:first-letter": { textTransform: "uppercase" },
      "& .points": { flex: "none" },
      "& .points span": {
        padding: "3px 6px",
        border: `1px solid ${theme.colors.secondary}`,
        borderRadius: 3,
      },
    },
    ...(parts.emptyState ?? standardEmptyState(context)),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(scoreActivities);

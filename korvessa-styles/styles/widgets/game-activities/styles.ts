/*
 * Styles a list of activities, each a row of label, frequency and points with a dot before it.
 * Section, column, headings and content come from the shared game styles; the row is written here.
 * When the page layout is narrow, a rule under the global group-layout class turns the rows into
 * columns, so that switch depends on the widget-game-activities class and not on the section.
 * Badge colours are set in pairs, background and text together.
 */
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import {
  gameColumn,
  gameContent,
  gameHeadings,
  gameSection,
  textOnAccent,
} from "korvessa-styles/styles/shared/game";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";
import { darken } from "korvessa-vendor/polished";

/** On narrow pages what an activity says stands in lines below each other. */
const stacked: Rule = {
  ...child(".item", {
    flexDirection: "column",
    alignItems: "flex-start",
    "& .label, & .frequency": { flex: "none", width: "100%", marginBottom: 5 },
    "& .points": { width: "100%", textAlign: "left" },
  }),
  ...child(".content", { padding: 15 }),
};

/** What earns points, and what somebody has done of it. */
function gameActivities(context: StyleContext, parts: Parts<{ heading: Rule }> = context): SheetDefinition {
  // In a row 600px wide with 16px letters, the label takes 300px, the points 120px and the two
  // gaps 20px. The frequency starts at 80px, may grow but not shrink, and so gets the remaining
  // 160px. The points never become narrower than their text. The dot is placed 20px to the left,
  // exactly in the row's left margin, which works only while the row is position relative.
  const { settings, theme } = parts;
  // Without a background there is nothing to darken: the && then skips the call and the rows get
  // no line between them.
  const { backgroundColor } = settings;
  return {
    "@global": {
      ".group-layout": maxWidth(variables.mediaSizes.mobile, { "& .widget-game-activities": stacked }),
    },
    section: gameSection(parts),
    container: gameColumn(parts, parts.heading ?? standardHeading(context)),
    ...gameHeadings,
    content: { ...gameContent(parts), padding: "15px 25px" },
    item: {
      position: "relative",
      display: "flex",
      alignItems: "center",
      justifyContent: "space-between",
      columnGap: 10,
      marginLeft: 20,
      padding: "8px 0",
      borderBottom: backgroundColor && `1px solid ${darken(0.05, backgroundColor)}`,
      "&:last-child": { borderBottom: "none" },
      "&:before": {
        content: '"\u2B24"',
        position: "absolute",
        left: -20,
        color: theme.colors.secondary,
        fontSize: 8,
      },
      "&.disabled:before": { color: theme.colors.gray },
      "& p": { margin: 0, textAlign: "left", "&:first-letter": { textTransform: "uppercase" } },
      "& .label": { width: "50%" },
      // All begin in one line, and "Every time" stays in one.
      "& .frequency": { flex: "1 0 5em" },
      "& .points": {
        width: "20%",
        minWidth: "max-content",
        textAlign: "right",
        "& span": {
          padding: "3px 6px",
          backgroundColor: settings.activeBackgroundColor,
          borderRadius: 3,
          ...textOnAccent(parts, settings.activeBackgroundColor),
        },
      },
      "&.earned .points span": {
        backgroundColor: theme.colors.gray,
        ...textOnAccent(parts, theme.colors.gray),
      },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(gameActivities);

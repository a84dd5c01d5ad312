/*
 * Puts together the page of the game from three rows: the title, the instructions and the scores.
 * The widgets are wrapped in groups and styled first, then stacked into one content that serves
 * all themes.
 */
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import {
  GameActivities,
  GameInstructions,
  GameLeaderboard,
  PageHeader,
  ScoreActivities,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import { inStyle, row, styledContentOf } from "korvessa-collections/templates/defaults/pages/content";
import { inAllThemes } from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import { routedSystemPage, withoutFooter } from "korvessa-collections/templates/defaults/pages/page-template";
import { TYPES } from "korvessa-utilities/constants/system-pages";

/**
 * Shared by the instructions and the scores; the title takes only the width of its content from
 * it.
 */
const WIDE = { maxWidth: "1440px", contentMaxWidth: "1440px" } as const;

/**
 * Three groups of 33% fill 99% of the row, so a fourth widget here needs a smaller share for each.
 */
const scores = [GameActivities, GameLeaderboard, ScoreActivities].map((widget) =>
  inStyle(groupOf(widget), { widgetWidth: "33%" }),
);

const content = styledContentOf(
  row("Top Group", {}, groupOf(inStyle(PageHeader, { contentMaxWidth: WIDE.contentMaxWidth }))),
  row("Instructions Group", {}, groupOf(inStyle(GameInstructions, WIDE))),
  row("Score Group", WIDE, ...scores),
);

export const Gamification = withoutFooter(routedSystemPage(TYPES.GAMIFICATION, "Game", inAllThemes(content)));

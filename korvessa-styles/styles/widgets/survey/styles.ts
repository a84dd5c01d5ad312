/*
 * Builds the survey's sheet from the widget's own box and three shared pieces. Each piece is taken
 * from `parts` where a caller hands it in, and is otherwise built from the context.
 */
import { backgroundOf, boxOf, columnSidesOf, contentBoxOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import { surveyContainer, surveyGeneral, surveyGlobal } from "korvessa-styles/styles/shared/survey";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

type Sheets = {
  surveyGlobalStyles: Rule;
  /**
   * Spread last into the container, so it wins over the position and alignment set there.
   */
  surveyContainerStyles: Rule;
  /**
   * A whole sheet, spread last: an entry of its own named section or container would replace the
   * one above it.
   */
  surveyGeneralStyles: SheetDefinition;
};

/** The polls of a page, a meeting or an organisation, which members answer there. */
export const survey = (context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition => ({
  "@global": { ...(parts.surveyGlobalStyles ?? surveyGlobal(context)) },
  section: {
    ...backgroundOf(parts.settings),
    ...boxOf(parts.settings),
    ...columnSidesOf(parts),
    ...ownTextOf(context),
  },
  container: {
    ...contentBoxOf(parts.settings),
    position: "relative",
    textAlign: "left",
    ...(parts.surveyContainerStyles ?? surveyContainer(context)),
  },
  ...(parts.surveyGeneralStyles ?? surveyGeneral(context)),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(survey);

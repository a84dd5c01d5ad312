/*
 * Styles a list of people by putting shared sheets around a few rules of its own. The spreads are
 * shallow and later ones win: heading may replace the container's alignment or width, and a rule
 * of the same name in the person list sheet replaces that of the person sheet whole instead of
 * being merged with it.
 */
import { marginOf, paddingOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import heading from "korvessa-styles/styles/shared/heading";
import person from "korvessa-styles/styles/shared/person";
import { personListGlobalStyles, personListStyles } from "korvessa-styles/styles/shared/person-list";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Who speaks at the page's meeting, or takes part otherwise. */
const people = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": personListGlobalStyles() },
  section: {
    ...marginOf(context.settings),
    ...paddingOf(context.settings),
    width: "100%",
    backgroundColor: context.settings.backgroundColor,
    ...ownTextOf(context),
  },
  container: {
    position: "relative",
    width: "100%",
    margin: "0 auto",
    textAlign: "left",
    ...heading(context),
  },
  more: {
    display: "block",
    fontSize: "0.3em",
    textAlign: context.settings.alignment,
    textTransform: "uppercase",
  },
  ...person(context),
  ...personListStyles(),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(people);

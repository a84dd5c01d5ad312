/*
 * Lays photos out in wrapping, centred rows whose items take a fixed share of the width and
 * neither grow nor shrink. The share starts at a sixth and becomes a quarter, a third and a half
 * as the screen gets narrower. Sixth and third are rounded down: six times 16.666% is 99.996%,
 * while 16.667% would come to 100.002% and push the sixth photo into the next row.
 */
import {
  backgroundOf,
  borderOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
} from "korvessa-styles/styles/building-blocks";
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

const { tabletS, tablet, laptop } = variables.mediaSizes;

/**
 * Called from the widest limit to the narrowest: on a small screen several of these queries match,
 * and the last one wins.
 */
const upTo = (size: string, flexBasis: string): Rule => maxWidth(size, child(".listItem", { flexBasis }));

/** Photos side by side: two to six in a row, as there is room. */
const photo = ({ settings, userSettings }: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {
    ...backgroundOf(settings),
    ...borderOf(settings),
    ...boxOf(settings),
    ...columnSidesOf({ userSettings }),
    overflow: "hidden",
    ...upTo(laptop, "25%"),
    ...upTo(tablet, "33.333%"),
    ...upTo(tabletS, "50%"),
  },
  container: { ...contentBoxOf(settings), position: "relative" },
  list: {
    display: "flex",
    flexWrap: "wrap",
    justifyContent: "center",
    width: "100%",
    margin: 0,
    padding: 0,
    listStyle: "none",
  },
  listItem: {
    flexBasis: "16.666%",
    flexGrow: 0,
    flexShrink: 0,
    overflow: "hidden",
    "& a": { display: "block", height: "100%" },
  },
  image: { display: "block", minWidth: "100%", maxWidth: "100%", minHeight: "100%", objectFit: "cover" },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(photo);

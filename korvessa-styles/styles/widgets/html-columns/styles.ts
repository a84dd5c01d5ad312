/*
 * Styles a flex row of equally flexible texts, each with a title and a rich text body. Section and
 * container hold the shared box, font and colour, while the gaps belong to the texts themselves,
 * as padding. On tablet widths a global rule puts the texts below each other and moves the gaps
 * with them.
 */
import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  fontFor,
  fontOf,
} from "korvessa-styles/styles/building-blocks";
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import { listsAt, rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";

/**
 * The 30px gap moves from the right side to the lower one. Three texts have 30, 30 and 0 in either
 * direction, as the last one needs no gap after it.
 */
const stacked: Rule = {
  ...child(".container", { flexDirection: "column" }),
  ...child(".text", { paddingRight: 0, paddingBottom: "30px", "&:last-child": { paddingBottom: 0 } }),
};

/** Texts side by side, each with a title. */
function htmlColumns(context: StyleContext, parts: Parts<{ rte: Rule }> = context): SheetDefinition {
  // The body extends the caller's rich text rule if there is one, otherwise the shared one. Its
  // own weight, word breaking and list placement are then laid over it.
  const { settings } = parts;
  // Lists get the alignment separately through listsAt, in addition to the textAlign of the text
  // around them.
  const { alignment, headingFontColor } = settings;
  // A text column needs minWidth 0 and overflowWrap together: the first lets it become narrower
  // than its longest word, the second breaks that word.
  return {
    "@global": {
      ".group-layout": maxWidth(variables.mediaSizes.tablet, { "& .widget-html-columns": stacked }),
    },
    section: {
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...columnSidesOf(parts),
      ...fontOf(settings),
      height: "auto",
      color: smartColor(parts),
      letterSpacing: 0,
    },
    container: { ...contentBoxOf(settings), position: "relative", display: "flex" },
    title: {
      ...fontFor("heading", settings),
      color: smartColor(parts, "headingFontColor", { colorThemeSetting: headingFontColor }),
      textAlign: alignment,
    },
    text: {
      flex: "1 1",
      minWidth: 0,
      overflowWrap: "anywhere",
      paddingRight: "30px",
      textAlign: alignment,
      "&:last-child": { paddingRight: 0 },
      ...child(".title", { marginBottom: "5px" }),
    },
    body: {
      extend: parts.rte ?? rteTextStyles(context),
      fontWeight: settings.fontWeight,
      wordBreak: "normal",
      ...listsAt(alignment),
    },
  };
}

/**
 * No branch above asks for the theme, so a difference between the four comes from the context.
 */
export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(htmlColumns);

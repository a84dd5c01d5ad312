/*
 * Styles written text: the section takes the box, heights, text look and alignment, the container
 * keeps pictures within its width, and the value holds the rich-text rules, handed in or built
 * from the context. The alignment setting goes both to the section and to `listsAt`, so that text
 * and lists agree.
 */
import { backgroundOf, boxOf, contentBoxOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import { listsAt, rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** What administrators have written for a page. */
const text = (context: StyleContext, parts: Parts<{ rte: Rule }> = context): SheetDefinition => ({
  section: {
    ...backgroundOf(parts.settings),
    ...boxOf(parts.settings),
    ...heightsOf(parts.settings),
    ...ownTextOf(context),
    textAlign: parts.settings.alignment,
  },
  container: {
    ...contentBoxOf(parts.settings),
    position: "relative",
    "& img": { maxWidth: "100%", height: "auto" },
  },
  value: {
    extend: parts.rte ?? rteTextStyles(context),
    margin: "0 auto",
    ...listsAt(parts.settings.alignment),
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(text);

/*
 * Styles a title widget in three layers: the section carries box, heights and line height, the
 * container the width of the content, and the value the heading's font and colour. The rich-text
 * rules are extended first, so the heading's own declarations stand over them.
 */
import {
  backgroundOf,
  boxOf,
  contentBoxOf,
  fontFor,
  heightsOf,
} from "korvessa-styles/styles/building-blocks";
import { clearfix } from "korvessa-styles/styles/mixins";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** A title above other widgets. */
function textHeading(context: StyleContext, parts: Parts<{ rte: Rule }> = context): SheetDefinition {
  const { settings } = parts;
  // The alignment is set on the section and again on the value, which extends rules of its own.
  const { alignment: textAlign, headingFontColor } = settings;
  // The value takes its heading font from the full settings, while real h1 to h6 elements inside
  // it take only what is in `userSettings`: a headingFontSize of 50px set there reaches an h2 too.
  // Their colour is inherited, so the one chosen by `smartColor` holds for both.
  return {
    "@global": {
      ".group-layout": {},
      ".page-system-account-settings .widget-text-heading, .page-system-registration .widget-text-heading": {
        fontSize: "1.5em",
      },
    },
    section: {
      ...clearfix(),
      ...backgroundOf(settings),
      ...boxOf(settings),
      ...heightsOf(settings),
      height: "auto",
      letterSpacing: 0,
      lineHeight: settings.headingLineHeight,
      textAlign,
    },
    container: { ...contentBoxOf(settings), position: "relative" },
    value: {
      extend: parts.rte ?? rteTextStyles(context),
      ...fontFor("heading", settings),
      margin: "0 auto",
      color: smartColor(parts, "headingFontColor", { colorThemeSetting: headingFontColor }),
      textAlign,
      // They have the page's look otherwise.
      "& h1, & h2, & h3, & h4, & h5, & h6": {
        ...fontFor("heading", parts.userSettings),
        margin: 0,
        color: "inherit",
      },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(textHeading);

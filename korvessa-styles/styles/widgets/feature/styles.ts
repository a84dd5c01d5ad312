/*
 * Builds a picture with a heading, text and call to action, side by side in either order or
 * centred in a column. The halves rule sets the order and the gap for m-left and m-right, and the
 * stacked rule undoes both on pages up to the tabletM width. Heading, text and button styles can
 * be passed in by a caller; what is left out is made from the shared sheets.
 */
import { boxOf, columnSidesOf, contentBoxOf, frameOf } from "korvessa-styles/styles/building-blocks";
import { ownTextOf, readableThere } from "korvessa-styles/styles/look";
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import { callToAction } from "korvessa-styles/styles/shared/call-to-action";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { listsAt, rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

/**
 * What a caller may replace. button is a whole sheet, of which only its button part is read, while
 * heading and rte are plain rules: one is spread into the container, the other extended by the
 * text.
 */
type Sheets = { button: SheetWith<"button">; heading: Rule; rte: Rule };

/** Two halves of a row, the first named first, with 40 pixels between them. */
const halves = (first: string, second: string): Rule => ({
  ...child(first, { order: 1, flex: "1 1 50%", paddingRight: 20 }),
  ...child(second, { order: 2, flex: "1 1 50%", paddingLeft: 20 }),
});

/** On narrow pages the picture stands above the text, whatever the layout is. */
const stacked: Rule = {
  "&.m-left, &.m-right": child(".container", { flexDirection: "column", alignItems: "stretch" }),
  "&.m-left, &.m-right, &.m-center": {
    ...child(".image", { order: 1, marginBottom: 15, paddingRight: 0, paddingLeft: 0 }),
    ...child(".content", { order: 2, paddingRight: 0, paddingLeft: 0 }),
    ...child(".text", { marginTop: 15 }),
  },
};

/** A picture beside a heading, a text and a call to action. */
function feature(context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition {
  // Settings, theme, column sides and frame are read from parts, which is the context itself when
  // no second argument is given. The text's own look, the link colour and the standard sheets are
  // made from context.
  const { settings, theme } = parts;
  // A theme may have no primary colour. The link colour is then left undefined, and readableThere
  // isn't called.
  const { primary } = theme.colors;
  // m-left puts the text first and m-right the picture. Stacking therefore has to set the order
  // again, or m-left would keep its picture below the text, and has to clear the 20 pixels of
  // inner padding on each half. m-center sets no order, so on wide pages it follows the markup. In
  // text listsAt comes last, so that lists follow the configured alignment, while m-center asks
  // for centred ones.
  return {
    "@global": { ".group-layout": maxWidth(variables.mediaSizes.tabletM, { "& .widget-feature": stacked }) },
    section: {
      ...boxOf(settings),
      ...columnSidesOf(parts),
      ...frameOf(parts),
      ...ownTextOf(context),
      display: "inline-block",
      backgroundColor: settings.backgroundColor,
      "&.m-left": halves(".content", ".image"),
      "&.m-right": halves(".image", ".content"),
      "&.m-center": {
        ...child(".container", { flexDirection: "column", textAlign: "center" }),
        ...child(".content", { maxWidth: 750 }),
        ...child(".heading", { textAlign: "center" }),
        ...child(".text", listsAt("center")),
        ...child(".image", { maxWidth: 750, marginBottom: 25 }),
      },
    },
    container: {
      ...contentBoxOf(settings),
      position: "relative",
      display: "flex",
      alignItems: "center",
      minHeight: settings.minHeight,
      maxHeight: settings.maxHeight,
      textAlign: settings.alignment,
      ...(parts.heading ?? standardHeading(context)),
    },
    image: { textAlign: "center", "& img": { width: "100%" } },
    content: { minWidth: 0, overflowWrap: "anywhere" },
    heading: { textAlign: settings.alignment },
    text: { extend: parts.rte ?? rteTextStyles(context), marginTop: 15, ...listsAt(settings.alignment) },
    cta: callToAction({
      button: (parts.button ?? standardButton(context)).button,
      linkColor: primary && readableThere(context, primary),
      linkSize: settings.fontSize,
    }),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(feature);

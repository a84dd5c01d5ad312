/*
 * Builds the call-to-action bar, with text on one side and the button at the far end, or
 * everything centred. One centred rule serves both the m-center layout at every width and the
 * m-left layout on pages up to tablet width. Button and heading styles come from the caller if it
 * passes them, else from the shared sheets.
 */
import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentBoxOf,
  frameOf,
} from "korvessa-styles/styles/building-blocks";
import { child, maxWidth } from "korvessa-styles/styles/mixins";
import standardButton from "korvessa-styles/styles/shared/button";
import standardHeading from "korvessa-styles/styles/shared/heading";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type {
  Parts,
  Rule,
  SheetDefinition,
  SheetWith,
  StyleContext,
} from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";

/** The call to action under the text, all in the middle. */
const centred: Rule = {
  ...child(".container", { flexDirection: "column", textAlign: "center" }),
  ...child(".content", { maxWidth: 750, paddingRight: 0 }),
  ...child(".heading", { textAlign: "center" }),
  ...child(".subheading", { textAlign: "center" }),
  ...child(".cta", { marginTop: 28 }),
};

/** A heading, a subheading and one call to action. */
function ctaBar(
  context: StyleContext,
  parts: Parts<{ button: SheetWith<"button">; heading: Rule }> = context,
): SheetDefinition {
  // Without a second argument parts is the context itself. A caller's parts supply settings,
  // column sides and frame, but the standard button and heading that fill a gap are made from
  // context.
  const { settings } = parts;
  // In m-left the flex values share the free width three to one: 800 free pixels give 600 to the
  // text and 200 to the button. On narrow pages the global selector names .group-layout,
  // .widget-cta-bar and .m-left, one class more than the section's own &.m-left, so the centred
  // rules win there.
  return {
    "@global": {
      ".group-layout": maxWidth(variables.mediaSizes.tablet, { "& .widget-cta-bar.m-left": centred }),
    },
    section: {
      ...boxOf(settings),
      ...columnSidesOf(parts),
      ...backgroundOf(settings),
      ...frameOf(parts),
      "&.m-left": {
        ...child(".content", { flex: "3 1", paddingRight: 40 }),
        ...child(".ctaWrap", { flex: "1 1", display: "flex", justifyContent: "flex-end" }),
      },
      "&.m-center": centred,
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
    content: {
      minWidth: 0,
      maxWidth: "100%",
      overflowWrap: "anywhere",
      "& > :last-child": { marginBottom: 0 },
    },
    heading: { textAlign: "left" },
    subheading: { marginTop: 10, textAlign: "left" },
    ctaWrap: {},
    cta: { extend: (parts.button ?? standardButton(context)).button },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(ctaBar);

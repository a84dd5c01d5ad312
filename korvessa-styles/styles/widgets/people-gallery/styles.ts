/*
 * Styles a gallery of people from the widget's settings, with the look of names and the alignment
 * of pictures taken from the user settings. A sheet given in parts stands in for the shared one,
 * which is built only where parts has none. By default parts is the context itself.
 */
import {
  backgroundOf,
  boxOf,
  columnSidesOf,
  contentWidthOf,
  fontFor,
} from "korvessa-styles/styles/building-blocks";
import { ownTextOf } from "korvessa-styles/styles/look";
import { alignToFlex, child } from "korvessa-styles/styles/mixins";
import { peopleGalleryContainer, peopleGalleryGeneral } from "korvessa-styles/styles/shared/people-gallery";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

type Sheets = { peopleGalleryGeneralStyles: SheetDefinition; peopleGalleryContainerStyles: Rule };

/**
 * Later spreads win: the container sheet may replace the fontSize and textAlign set above it, and
 * the general sheet, being last, would replace section or container whole if it had such keys.
 */
export const peopleGallery = (context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition => ({
  section: { ...backgroundOf(parts.settings), ...boxOf(parts.settings), ...columnSidesOf(parts) },
  container: {
    ...contentWidthOf(parts.settings),
    ...ownTextOf(context),
    fontSize: parts.settings.fontSize,
    textAlign: parts.settings.alignment,
    ...(parts.peopleGalleryContainerStyles ?? peopleGalleryContainer()),
    // The pictures stand where the names do.
    ...child(".galleryItem .person", {
      "&:not(.m-left, .m-xsmall)": {
        alignItems: alignToFlex(parts.userSettings.alignment),
        textAlign: parts.userSettings.alignment,
      },
    }),
    ...child(".personName", {
      ...fontFor("heading", parts.userSettings),
      color: parts.userSettings.headingFontColor,
    }),
  },
  ...(parts.peopleGalleryGeneralStyles ?? peopleGalleryGeneral(context)),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(peopleGallery);

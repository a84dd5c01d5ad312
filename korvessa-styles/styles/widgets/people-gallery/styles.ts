import { backgroundOf, boxOf, contentWidthOf } from "korvessa-styles/styles/building-blocks";
import { peopleGalleryContainer, peopleGalleryGeneral } from "korvessa-styles/styles/shared/people-gallery";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

type Sheets = { peopleGalleryGeneralStyles: SheetDefinition; peopleGalleryContainerStyles: Rule };

export const peopleGallery = (context: StyleContext, parts: Parts<Sheets> = context): SheetDefinition => ({
  section: { ...backgroundOf(parts.settings), ...boxOf(parts.settings) },
  container: {
    ...contentWidthOf(parts.settings),
    fontSize: parts.settings.fontSize,
    textAlign: parts.settings.alignment,
    ...(parts.peopleGalleryContainerStyles ?? peopleGalleryContainer()),
  },
  ...(parts.peopleGalleryGeneralStyles ?? peopleGalleryGeneral(context)),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(peopleGallery);

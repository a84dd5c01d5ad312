import button from "korvessa-styles/styles/shared/button";
import { itemGrid, itemParts } from "korvessa-styles/styles/shared/item-grid";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Documents to be downloaded, each with a preview or an icon. */
const documentsGallery = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  ...itemParts(context),
  documentsGallery: itemGrid,
  itemCta: { extend: button(context).button, marginTop: 15 },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(documentsGallery);

import button from "korvessa-styles/styles/shared/button";
import { itemGrid, itemParts } from "korvessa-styles/styles/shared/item-grid";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";

/** Documents to be downloaded, each with a preview or an icon. */
function documentsGallery(context: StyleContext): SheetDefinition {
  const parts = itemParts(context);
  return {
    "@global": { ".group-layout": {} },
    ...parts,
    documentsGallery: itemGrid,
    // The text is a link too, and has the look of a text.
    itemText: { extend: parts.itemText, color: smartColor(context) },
    itemCta: { extend: button(context).button, marginTop: 15 },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(documentsGallery);

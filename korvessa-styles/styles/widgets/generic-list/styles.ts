/*
 * Puts a list of items together from shared pieces: the item parts, the grid they stand in and the
 * call to action, with nothing themed here by hand.
 */
import { linkColor } from "korvessa-styles/styles/look";
import button from "korvessa-styles/styles/shared/button";
import { callToAction } from "korvessa-styles/styles/shared/call-to-action";
import { itemGrid, itemParts } from "korvessa-styles/styles/shared/item-grid";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Items with an icon or a picture, a heading, a text and a call to action. */
function genericList(context: StyleContext): SheetDefinition {
  // The call to action gets the button styles together with a link colour and size. List and
  // itemCta come after the item parts, so they win where names are the same.
  return {
    "@global": { ".group-layout": {} },
    ...itemParts(context),
    list: itemGrid,
    itemCta: callToAction({
      ...button(context),
      linkColor: linkColor(context),
      linkSize: context.settings.fontSize,
    }),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(genericList);

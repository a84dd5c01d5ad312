import { schema } from "korvessa-platform/schema/schema";
import { GENERIC_LIST_ICON_SIZE } from "korvessa-utilities/constants/widgets";

/** The icon of an item; both texts are classes of the icon font. */
export const ListItemIconSchema = schema({
  iconType: { type: String, optional: true },
  iconSize: { type: String, defaultValue: GENERIC_LIST_ICON_SIZE.NORMAL },
});

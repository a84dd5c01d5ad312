import { schema } from "korvessa-platform/schema/schema";
import { valuesOf } from "korvessa-utilities/constants/table";
import { GENERIC_LIST_ITEMS_PER_ROW, GENERIC_LIST_LAYOUT_TYPES } from "korvessa-utilities/constants/widgets";

/** How a list arranges its items. */
export const listLayoutSchema = schema({
  layoutType: {
    type: String,
    optional: true,
    allowedValues: valuesOf(GENERIC_LIST_LAYOUT_TYPES),
    defaultValue: GENERIC_LIST_LAYOUT_TYPES.CENTER,
  },
  itemsPerRow: {
    type: String,
    optional: true,
    allowedValues: valuesOf(GENERIC_LIST_ITEMS_PER_ROW),
    defaultValue: GENERIC_LIST_ITEMS_PER_ROW.THREE,
  },
});

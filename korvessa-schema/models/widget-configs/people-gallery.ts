/*
 * Extends the common widget configuration with the look of a gallery of people. Four settings are
 * strings chosen from tables of constants, each with a default, and a list of attribute keys
 * decides what a tile says.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { valuesOf } from "korvessa-utilities/constants/table";
import {
  PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
  PEOPLE_GALLERY_ITEM_SIZES,
  PEOPLE_GALLERY_ITEMS_PER_ROW,
  PEOPLE_GALLERY_LAYOUT_TYPES,
  PEOPLE_GALLERY_NAME_PARTS,
  PEOPLE_GALLERY_PHOTO_SIZES,
} from "korvessa-utilities/constants/widgets";

/**
 * Each choice spreads `text` first, so the allowed values and default that follow win over
 * anything of the same name in it. Attribute keys are any strings: the name parts are only the
 * default list, not a limit.
 */
const peopleGallerySchema = widgetConfigSchema.extend(
  schema({
    layoutType: {
      ...text,
      allowedValues: valuesOf(PEOPLE_GALLERY_LAYOUT_TYPES),
      defaultValue: PEOPLE_GALLERY_DEFAULT_LAYOUT_TYPE,
    },
    itemsPerRow: {
      ...text,
      allowedValues: valuesOf(PEOPLE_GALLERY_ITEMS_PER_ROW),
      defaultValue: PEOPLE_GALLERY_ITEMS_PER_ROW.FOUR,
    },
    photoSize: {
      ...text,
      allowedValues: valuesOf(PEOPLE_GALLERY_PHOTO_SIZES),
      defaultValue: PEOPLE_GALLERY_PHOTO_SIZES.MEDIUM,
    },
    itemSize: {
      ...text,
      allowedValues: valuesOf(PEOPLE_GALLERY_ITEM_SIZES),
      defaultValue: PEOPLE_GALLERY_ITEM_SIZES.MEDIUM,
    },
    /** What each tile says about its person, in this order. */
    displayAttributeKeys: {
      type: Array,
      optional: true,
      defaultValue: valuesOf(PEOPLE_GALLERY_NAME_PARTS),
    },
    "displayAttributeKeys.$": String,
  }),
);

export default peopleGallerySchema;

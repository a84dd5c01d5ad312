/*
 * Extends the common widget settings with a set of banners that take turns. Speed, count, size and
 * shape are set once for the whole widget, while `items` holds the banners themselves. Each entry
 * joins its own id, name and route with the image fields that generic list items use too.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { ListItemImageSchema } from "korvessa-schema/models/widget-configs/common/list/image";
import { schema } from "korvessa-platform/schema/schema";
import { number, text } from "korvessa-schema/types/optional";
import route from "korvessa-schema/types/route";
import { randomId } from "korvessa-schema/utils/custom";
import {
  BANNER_ADD_ITEM_SHAPE_TYPES,
  BANNER_ADD_ITEM_SIZE_TYPES,
  BANNER_ADD_ITEMS_TO_DISPLAY_TYPES,
  BANNER_ADD_ROTATION_SPEED_TYPES,
} from "korvessa-utilities/constants/banner-ad";
import { GRAPHIC_TYPES } from "korvessa-utilities/constants/widgets";

/**
 * The graphic type allows a single value, the image, which is also its default, so an icon isn't
 * accepted here as it is in a generic list item.
 */
export const BannerAdItemSchema = schema({
  _id: randomId(),
  graphicType: { ...text, allowedValues: [GRAPHIC_TYPES.IMAGE], defaultValue: GRAPHIC_TYPES.IMAGE },
  route: { type: route, optional: true },
  name: text,
}).extend(ListItemImageSchema);

/** Advertisements that take turns. */
const bannerAdSchema = widgetConfigSchema.extend(
  schema({
    /** Milliseconds from one banner to the next. */
    rotationSpeed: { ...number, defaultValue: BANNER_ADD_ROTATION_SPEED_TYPES.NORMAL },
    itemsToDisplay: { ...number, defaultValue: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.ONE },
    itemSize: { ...text, defaultValue: BANNER_ADD_ITEM_SIZE_TYPES.MEDIUM },
    itemShape: { ...text, defaultValue: BANNER_ADD_ITEM_SHAPE_TYPES.WIDE },
    items: { type: Array, optional: true },
    "items.$": { type: BannerAdItemSchema, optional: true },
  }),
);

export default bannerAdSchema;

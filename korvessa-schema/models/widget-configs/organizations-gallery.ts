import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** Organizations as tiles. */
const organizationsGallerySchema = widgetConfigSchema.extend(
  schema({
    layoutType: text,
    itemsPerRow: text,
    /** Organizations that are grouped by their type are loaded all at once. */
    groupSortType: text,
  }),
);

export default organizationsGallerySchema;

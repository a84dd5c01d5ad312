import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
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

export type OrganizationsGalleryWidgetConfig = DocumentOf<typeof organizationsGallerySchema>;

export default organizationsGallerySchema;

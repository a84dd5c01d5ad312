import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import sortBy from "korvessa-schema/types/sort-by";

/** The first meetings by an order of the administrator's choice. */
const meetingsGallerySchema = widgetConfigSchema
  .extend(schema({ limit: { type: Number, optional: true } }))
  .extend(sortBy({ many: false }));

export default meetingsGallerySchema;

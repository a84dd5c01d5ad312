import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { hasMany } from "korvessa-schema/utils/associations";

/** Images, all at once or one after the other, as `photoType` says. */
const photoSchema = widgetConfigSchema
  .extend(schema({ photoType: { type: String, max: 100 }, width: { type: Number, optional: true } }))
  .extend(hasMany("images", { optional: true, idField: "imageIds" }));

export default photoSchema;

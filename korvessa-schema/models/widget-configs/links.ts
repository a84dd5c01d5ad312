/*
 * Adds an optional association with many links, whose ids are kept in `linkIds`.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { hasMany } from "korvessa-schema/utils/associations";

const linksSchema = widgetConfigSchema.extend(hasMany("links", { optional: true, idField: "linkIds" }));

export default linksSchema;

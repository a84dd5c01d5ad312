import widgetConfigSchema from "korvessa-schema/models/widget-config";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { hasMany } from "korvessa-schema/utils/associations";

const linksSchema = widgetConfigSchema.extend(hasMany("links", { optional: true, idField: "linkIds" }));

export type LinksWidgetConfig = DocumentOf<typeof linksSchema>;

export default linksSchema;

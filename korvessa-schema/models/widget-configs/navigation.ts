import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { Id, schema } from "korvessa-platform/schema/schema";

/** A menu of the navigation links that belong to the widget. */
const navigationSchema = widgetConfigSchema.extend(schema({ siteId: { ...Id, optional: true } }));

export default navigationSchema;

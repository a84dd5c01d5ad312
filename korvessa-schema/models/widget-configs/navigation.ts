import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";

/** A menu of the navigation links that belong to the widget. */
const navigationSchema = widgetConfigSchema.extend(schema({ siteId: { ...Id, optional: true } }));

export type NavigationWidgetConfig = DocumentOf<typeof navigationSchema>;

export default navigationSchema;

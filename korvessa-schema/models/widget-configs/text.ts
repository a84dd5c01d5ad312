import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";

/** A text, a heading or a table, as HTML. */
const textSchema = widgetConfigSchema.extend(schema({ value: { type: String, optional: true } }));

export type TextWidgetConfig = DocumentOf<typeof textSchema>;

export default textSchema;

import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";

/** A text, a heading or a table, as HTML. */
const textSchema = widgetConfigSchema.extend(schema({ value: { type: String, optional: true } }));

export default textSchema;

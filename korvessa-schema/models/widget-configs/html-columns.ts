/*
 * Adds an optional array of columns to the common settings.
 */
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import { schema } from "korvessa-platform/schema/schema";
import { requiredWhenUnset } from "korvessa-schema/utils/custom";

/**
 * Each text names the other as its condition, so a column may have a header alone or a body alone,
 * but not neither.
 */
export const ColumnSchema = schema({
  header: { type: String, max: 200, ...requiredWhenUnset("body") },
  body: { type: String, max: 99_999, ...requiredWhenUnset("header") },
});

/** Texts side by side. */
const htmlColumnsSchema = widgetConfigSchema.extend(
  schema({ columns: { type: Array, optional: true }, "columns.$": ColumnSchema }),
);

export default htmlColumnsSchema;

/*
 * Describes one message about an imported row; other types, such as `warning`, are refused.
 */
import { schema } from "korvessa-platform/schema/schema";

const logMessageSchema = schema({
  type: { type: String, allowedValues: ["trace", "info", "error"] },
  message: String,
});

export default logMessageSchema;

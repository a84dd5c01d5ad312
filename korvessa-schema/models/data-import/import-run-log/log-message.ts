import { schema } from "korvessa-schema/schema";

const logMessageSchema = schema({
  type: { type: String, allowedValues: ["trace", "info", "error"] },
  message: String,
});

export default logMessageSchema;

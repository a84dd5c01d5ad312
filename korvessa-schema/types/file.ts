import { type FieldContext, schema } from "korvessa-platform/schema/schema";

const SCRIPT = /^(?:javascript|vbscript|data:text\/html)/i;

/** Browsers skip blanks and control characters in an address, so they do not hide a script here either. */
const runsScript = ({ value }: FieldContext): string | undefined =>
  typeof value === "string" && SCRIPT.test(value.replace(/[\p{C}\s]/gu, "")) ? "regEx" : undefined;

/** An uploaded file as documents refer to it. */
export const fileSchema = schema({
  /** An absolute address or a path. */
  url: { type: String, regEx: /(?:https?|file):\/\/[^/]|\/\S/, custom: runsScript },
  filename: { type: String, optional: true, min: 3 },
  mimetype: { type: String, optional: true },
  size: { type: Number, optional: true },
  client: { type: String, optional: true },
});

export default fileSchema;

import type { Schema } from "korvessa-platform/schema/schema";

/** What keeps a new document from being stored, as "field: error type"; an empty text when nothing does. */
export function refusalOf(schema: Schema<object>, document: object): string {
  const cleaned = schema.clean(document, { write: "insert" });
  const errors = schema.errors(cleaned, { write: "insert" });
  return errors.map(({ name, type }) => `${name}: ${type}`).join(", ");
}

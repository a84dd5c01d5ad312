import type { Schema } from "korvessa-platform/schema/schema";

/** Reduces a schema to some of its top-level keys; a key that it lacks fails at once, with its name. */
export default function validatedSchemaPick<Document extends object, Name extends keyof Document & string>(
  schema: Schema<Document>,
  keys: readonly Name[],
): Schema<Pick<Document, Name>> {
  const known = Object.keys(schema.definition);
  for (const key of keys) {
    if (!known.includes(key))
      throw new Error(`Attempted to pick "${key}" from ${known.join(",")} in the schema`);
  }
  return schema.pick(...keys);
}

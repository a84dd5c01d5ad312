import type { SimpleSchema } from "korvessa-vendor/simpl-schema";

/** Reduces a schema to some of its top-level keys; a key that it lacks fails at once, with its name. */
export default function validatedSchemaPick(schema: SimpleSchema, keys: readonly string[]): SimpleSchema {
  const known = schema.objectKeys();
  for (const key of keys) {
    if (!known.includes(key)) {
      throw new Error(
        `Attempted to pick "${key}" from ${Object.keys(schema.schema()).join(",")} in the schema`,
      );
    }
  }
  return schema.pick(...keys);
}

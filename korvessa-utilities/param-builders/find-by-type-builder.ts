/*
 * Finds records by one type, by a condition on it, or by a list of types.
 */
import { oneOf, schema } from "korvessa-platform/schema/schema";
import { ValueOrCondition } from "korvessa-utilities/lib/query-builder/fields";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByTypeSchema = schema({
  type: ValueOrCondition,
  types: { type: Array, optional: true, maxCount: 100 },
  "types.$": oneOf(Number, String),
});

export const findByTypeBuilder = paramBuilder(findByTypeSchema, ({ type, types }) => {
  // `type` wins over `types`. An empty `types` still becomes `$in: []` and matches nothing.
  if (type) return { type };
  return types ? { type: { $in: types } } : {};
});

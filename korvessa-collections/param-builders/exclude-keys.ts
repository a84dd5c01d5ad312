/*
 * Leaves out records whose `key` is listed; those without a key stay, and an empty list adds no
 * condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const excludeKeys = paramBuilder(
  schema({ excludeKeys: { type: Array, optional: true, maxCount: 100 }, "excludeKeys.$": String }),
  ({ excludeKeys: keys = [] }) => (keys.length > 0 ? { key: { $nin: keys } } : {}),
);

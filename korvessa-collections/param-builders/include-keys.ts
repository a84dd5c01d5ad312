/*
 * Narrows records to those whose `key` is listed; an empty or absent list sets no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const includeKeys = paramBuilder(
  schema({ includeKeys: { type: Array, optional: true, maxCount: 100 }, "includeKeys.$": String }),
  ({ includeKeys: keys = [] }) => (keys.length > 0 ? { key: { $in: keys } } : {}),
);

/*
 * Compares the terms' `scope` with the nested field `scopedData.scope`; a missing or empty scope
 * sets no condition.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByScopeSchema = schema({ scope: { type: String, optional: true } });

export const findByScopeBuilder = paramBuilder(findByScopeSchema, ({ scope }) =>
  scope ? { "scopedData.scope": scope } : {},
);

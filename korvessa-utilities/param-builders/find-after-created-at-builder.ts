/*
 * Keeps records created strictly after the given `createdAt`; that very instant is excluded.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findAfterCreatedAtBuilder = paramBuilder(schema({ createdAt: Date }), ({ createdAt }) => ({
  createdAt: { $gt: createdAt },
}));

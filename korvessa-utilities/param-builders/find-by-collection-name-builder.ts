/*
 * Finds records by `collectionName`; a missing or empty name sets no condition at all.
 */
import { schema } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByCollectionNameBuilder = paramBuilder(
  schema({ collectionName: { type: String, optional: true } }),
  ({ collectionName }) => (collectionName ? { collectionName } : {}),
);

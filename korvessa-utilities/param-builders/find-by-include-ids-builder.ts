/*
 * Narrows a query to records whose `_id` is in the terms' `includeIds`.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * The list may be missing unless the caller passes `optional: false`; calling without options
 * keeps it optional.
 */
export const findByIncludeIdsSchema = ({ optional = true } = {}) => idsSchema("includeIds", { optional });
export const findByIncludeIdsConverter = holdsOneOf("includeIds", "_id");

/** Only these records; none when the list is empty. */
export const findByIncludeIdsBuilder = (options?: { optional?: boolean }) =>
  paramBuilder(findByIncludeIdsSchema(options), findByIncludeIdsConverter);

/*
 * Finds records whose single `locationId` is among the terms' `locationIds`; an empty list sets no
 * condition, so all locations pass.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByLocationIdsSchema = idsSchema("locationIds");
export const findByLocationIdsConverter = holdsOneOf("locationIds", "locationId", { emptyMeansAll: true });

export const findByLocationIdsBuilder = paramBuilder(findByLocationIdsSchema, findByLocationIdsConverter);

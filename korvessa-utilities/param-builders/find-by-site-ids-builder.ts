/*
 * Finds records whose own `siteIds` share an entry with the terms' list; an empty list finds none.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findBySiteConverter = holdsOneOf("siteIds", "siteIds");

export const findBySiteIdsBuilder = paramBuilder(idsSchema("siteIds"), findBySiteConverter);

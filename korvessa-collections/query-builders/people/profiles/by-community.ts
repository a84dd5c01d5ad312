/*
 * Finds the profiles of a community that are not removed; admins and hidden profiles stay in, as
 * no builder here filters them.
 */
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export const byCommunity = createQueryBuilder(combineParamBuilders(excludeRemoved, findByCommunityIdBuilder));

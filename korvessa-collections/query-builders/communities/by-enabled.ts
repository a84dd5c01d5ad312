/*
 * Builds the query that finds a community by its address, such as a slug or domain, among those
 * neither removed nor disabled.
 */
import { findByAddress } from "korvessa-collections/param-builders/communities/find-by-address";
import { excludeDisabledBuilder as excludeDisabled } from "korvessa-collections/param-builders/exclude-disabled-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * The exclusions hold whatever the terms say: the cases expect nothing for a removed slug even
 * with `removedAt: true`.
 */
export const communitiesByEnabled = createQueryBuilder(
  combineParamBuilders(excludeRemoved, excludeDisabled, findByAddress),
);

/*
 * Searches the organization profiles of a community by joining many conditions into one selector,
 * with order and paging from the shared search options. With no search terms it gives the profiles
 * that are not removed.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByIsVisible } from "korvessa-collections/param-builders/find-by-is-visible";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import findBySearchCache from "korvessa-collections/param-builders/find-by-search-cache-builder";
import { findByShowOnlyEnabledForTradeShowBuilder } from "korvessa-collections/param-builders/find-by-show-only-enabled-for-trade-show";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";
import { withinSearchBuilder } from "korvessa-utilities/param-builders/within-search-builder";

/**
 * Exported under a general name so that a caller with a selector of its own can page in the same
 * way.
 */
export { optionsForSearch as optionsBuilder };

/**
 * Conditions narrow one another, and alternatives inside one of them must not loosen the rest:
 * cached texts "nails" or "saws" with acme excluded find nothing, though acme has nails. Removed
 * profiles are left out without the caller asking, so a removed "Acme" does not turn up in a
 * search for that name.
 */
export default createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    findByCommunityIdBuilder,
    findByRoles,
    searchByFieldBuilder,
    withinSearchBuilder,
    findByIsVisible,
    findAfterUpdatedAt,
    findWithinRangeBuilder,
    findBySearchCache,
    findByShowOnlyEnabledForTradeShowBuilder,
    excludeIds,
  ),
  optionsForSearch,
);

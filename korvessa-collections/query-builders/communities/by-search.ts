/*
 * Builds the search over communities that are neither removed nor disabled. One group of param
 * builders turns the terms into a selector, and the shared search options are handed over
 * separately. The search is bounded by account and not by community, so terms for it carry an
 * `accountId`, or `accountOptional` to look across accounts.
 */
import { excludeDisabledBuilder as excludeDisabled } from "korvessa-collections/param-builders/exclude-disabled-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import findBySearchCache from "korvessa-collections/param-builders/find-by-search-cache-builder";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByHasLaunchedBuilder } from "korvessa-utilities/param-builders/find-by-has-launched-builder";
import { findByOptionalAccountIdBuilder } from "korvessa-utilities/param-builders/find-by-optional-account-id-builder";
import { findBySandboxBuilder } from "korvessa-utilities/param-builders/find-by-sandbox";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { findVisibleOnContainerBuilder } from "korvessa-utilities/param-builders/find-by-visible-on-container-builder";
import { findWithinCalendarRangeBuilder } from "korvessa-utilities/param-builders/find-within-calendar-range";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * The filters narrow together, so a term that is left out leaves its filter open: with just an
 * account the cases expect both fair and school. `sandbox: false` must also keep communities that
 * have no `isSandbox` field, as fair has none.
 */
export const communitiesBySearch = createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeDisabled,
    findByTypeBuilder,
    findByHasLaunchedBuilder,
    findVisibleOnContainerBuilder,
    findByOptionalAccountIdBuilder,
    searchByFieldBuilder,
    findBySearchCache,
    findWithinRangeBuilder,
    findWithinCalendarRangeBuilder,
    findBySandboxBuilder,
  ),
  optionsForSearch,
);

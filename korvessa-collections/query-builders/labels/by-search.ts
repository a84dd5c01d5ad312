/*
 * Builds the search for labels of a community, for use where removed labels must not appear. It
 * shares its community, text and collection filters with the search for other systems, and adds
 * label set, excluded ids, removal and date range.
 */
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByLabelSetId } from "korvessa-collections/param-builders/labels";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCollectionNameBuilder } from "korvessa-utilities/param-builders/find-by-collection-name-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * The label set is optional here: the cases search by name without one. Dropping `excludeRemoved`
 * would let removed labels into the results.
 */
export default createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    findByLabelSetId,
    excludeIds,
    excludeRemoved,
    searchByFieldBuilder,
    findWithinRangeBuilder,
    findByCollectionNameBuilder,
  ),
  optionsForSearch,
);

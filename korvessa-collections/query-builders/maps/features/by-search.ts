/*
 * Composes five param builders, which leave out removed and blank maps, apply the field search and
 * narrow by map id and community, into one query with `optionsByStart` as its options.
 */
import { findByMapId } from "korvessa-collections/param-builders/maps";
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import optionsByStart from "korvessa-collections/query-builders/options-by-start";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * The options builder is also exported alone, so it must stay the same one that the query below
 * receives.
 */
export { optionsByStart as optionsBuilder };

export default createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    searchByFieldBuilder,
    findByMapId,
    findByCommunityIdBuilder,
  ),
  optionsByStart,
);

import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCollectionNameBuilder } from "korvessa-utilities/param-builders/find-by-collection-name-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/** For other systems, which hear of removed labels too. */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, searchByFieldBuilder, findByCollectionNameBuilder),
  optionsForSearch,
);

/*
 * Builds the attribute query for the API from community, collection name and field search.
 * Searching the name for "s" expects shoe, as badge and diet do not contain it.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCollectionNameBuilder } from "korvessa-utilities/param-builders/find-by-collection-name-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByCollectionNameBuilder, searchByFieldBuilder),
  optionsForFind,
);

/*
 * Builds the query for the profile attributes of a collection in a community, narrowed by type,
 * flags and free filters.
 */
import { findByIsEditable } from "korvessa-collections/param-builders/profiles/attributes/find-by-is-editable";
import { findByIsUsedForPrivateItems } from "korvessa-collections/param-builders/profiles/attributes/find-by-is-used-for-private-items";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCollectionNameBuilder } from "korvessa-utilities/param-builders/find-by-collection-name-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { findByWithFilters } from "korvessa-utilities/param-builders/find-by-with-filters-builder";

/**
 * filters adds to the community condition and cannot replace it: a communityId from elsewhere
 * expects no attribute. isEditable: false expects shoe alone, so attributes without the field do
 * not count as false.
 */
export default createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    findByCollectionNameBuilder,
    findByWithFilters,
    findByIsUsedForPrivateItems,
    findByTypeBuilder,
    findByIsEditable,
  ),
  optionsForFind,
);

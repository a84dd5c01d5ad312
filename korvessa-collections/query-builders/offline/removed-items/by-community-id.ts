/*
 * Selects the removed items of a community after a given time, leaving out those that have a named
 * field. Excluding "personId", for example, drops items that belong to one person and keeps the
 * shared ones.
 */
import excludePresent from "korvessa-collections/param-builders/exclude-present-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findAfterCreatedAtBuilder } from "korvessa-utilities/param-builders/find-after-created-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(
  combineParamBuilders(excludePresent, findByCommunityIdBuilder, findAfterCreatedAtBuilder),
);

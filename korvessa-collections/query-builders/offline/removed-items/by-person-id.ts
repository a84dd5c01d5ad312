/*
 * Selects the removed items of one person in one community after a given time. An item without a
 * personId is not found here, so shared items have to be asked for through the community query.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findAfterCreatedAtBuilder } from "korvessa-utilities/param-builders/find-after-created-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-person-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByPersonIdBuilder, findByCommunityIdBuilder, findAfterCreatedAtBuilder),
);

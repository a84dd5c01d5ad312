/*
 * Finds one want-to-meet entry by id within its community, so an id from another community does
 * not match; `byIds` next to it has no such condition.
 */
import { optionsForFind } from "korvessa-collections/param-builders/meetings/want-to-meet/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByIdBuilder } from "korvessa-utilities/param-builders/find-by-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByIdBuilder),
  optionsForFind,
);

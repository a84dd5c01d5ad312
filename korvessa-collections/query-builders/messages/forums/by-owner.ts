/*
 * Selects forums by community and owner together, so neither condition stands alone, and takes its
 * order and page from the options shared by the message queries.
 */
import findByOwner from "korvessa-collections/param-builders/messages/forums/find-by-owner-builder";
import optionsForFind from "korvessa-collections/param-builders/messages/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByOwner),
  optionsForFind,
);

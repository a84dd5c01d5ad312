/*
 * Selects the forums of one community, narrowed by privacy and type, and turns the shared find
 * options into order, page and fields.
 */
import { findByIsPrivateBuilder } from "korvessa-collections/param-builders/find-by-is-private-builder";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";

/**
 * Only the privacy condition is passed as optional, so a request that says nothing of isPrivate
 * can still list forums.
 */
export default createQueryBuilder(
  combineParamBuilders(
    findByCommunityIdBuilder,
    findByIsPrivateBuilder({ optional: true }),
    findByTypeBuilder,
  ),
  optionsForFind,
);

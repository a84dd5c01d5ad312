/*
 * Finds a community's memberships that hold one of the given roles; it passes no options, so
 * `limit` and `skip` are not handled here.
 */
import { findByRolesIds } from "korvessa-collections/param-builders/meetings/memberships";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findByRolesIds));

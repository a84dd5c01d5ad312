/*
 * Finds the memberships of several people in a community, removed ones included, and passes no
 * options for sorting or paging.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPeopleIdsBuilder } from "korvessa-utilities/param-builders/find-by-people-ids-builder";

export default createQueryBuilder(combineParamBuilders(findByCommunityIdBuilder, findByPeopleIdsBuilder));

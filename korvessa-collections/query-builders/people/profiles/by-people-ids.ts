/*
 * Builds the query for the profiles of given people in a community, narrowed by visibility, roles
 * and fields that must not be blank.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByIsVisible } from "korvessa-collections/param-builders/find-by-is-visible";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { excludeKorvessaAdmin } from "korvessa-collections/param-builders/people";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPeopleIdsBuilder } from "korvessa-utilities/param-builders/find-by-people-ids-builder";

/**
 * peopleIds may be left out: with excludeBlank on points and membership, isVisible: true expects
 * ada alone. Without excludeBlank, bob would pass as visible, since he has no membership.
 */
export default createQueryBuilder(
  combineParamBuilders(
    excludeKorvessaAdmin(),
    excludeRemoved,
    excludeBlank,
    findByIsVisible,
    findByCommunityIdBuilder,
    findByPeopleIdsBuilder,
    findByRoles,
  ),
  optionsForFind,
);

/*
 * Selects the pages of a community by role and time of change, in the order of their creation.
 */
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import oldestFirst from "korvessa-collections/query-builders/options-oldest-first";

/**
 * The options builder ignores its parameters, so a request for descending order and a limit of 1
 * still gives all matching pages, oldest first.
 */
export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByRoles, findAfterUpdatedAt),
  oldestFirst,
);

/*
 * Selects by organization within a community, for profiles and for other collections that keep an
 * organizationId.
 */
import { byOrganizationId } from "korvessa-collections/param-builders/organizations/profiles/find-by-organization-id";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";

/**
 * The condition is exported apart from the query, so that it can be combined with others without
 * being written again.
 */
export const findByOrganizationAndCommunityBuilder = combineParamBuilders(
  findByCommunityIdBuilder,
  byOrganizationId(false, true),
);

/**
 * No options are given, so this query sets no order, limit or choice of fields.
 */
export default createQueryBuilder(findByOrganizationAndCommunityBuilder);

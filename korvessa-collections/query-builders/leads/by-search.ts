/*
 * Builds the search for leads by person text, type, community, staff and organization. Most
 * conditions come from the terms alone, but a text is first looked up among the people's profiles.
 */
import { byOrganizationId } from "korvessa-collections/param-builders/organizations/profiles/find-by-organization-id";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByPeopleIdsBuilder } from "korvessa-utilities/param-builders/find-by-people-ids-builder";
import { findByTypeBuilder } from "korvessa-utilities/param-builders/find-by-type-builder";
import { asksForText, byPersonTextBuilder } from "./by-person-text-builder";
import { noStaffBuilder } from "./no-staff-builder";
import { staffAssignedToBuilder } from "./staff-assigned-to-builder";

/**
 * Results for a text must not be cached by terms: the same terms can give another selector once a
 * profile changes its text, visibility or removal. Searches without a text stay cacheable.
 */
export const bySearch = createQueryBuilder(
  combineParamBuilders(
    byPersonTextBuilder,
    findByTypeBuilder,
    findByCommunityIdBuilder,
    noStaffBuilder,
    staffAssignedToBuilder,
    findByPeopleIdsBuilder,
    byOrganizationId(true, true),
  ),
  optionsForSearch,
  { shouldCache: (terms) => !asksForText(terms) },
);

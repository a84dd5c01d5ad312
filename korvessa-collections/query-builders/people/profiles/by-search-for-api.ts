/*
 * Builds the profile query for the API, which can start from a community or from a person.
 * findByPersonOrCommunityId stands where by-search has findByCommunityIdBuilder: with communityId
 * undefined, personId ada expects her profile and its twin, but with neither id the cases expect
 * false.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByIsVisible } from "korvessa-collections/param-builders/find-by-is-visible";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import { excludeKorvessaAdmin } from "korvessa-collections/param-builders/people";
import findByLabelsIds from "korvessa-collections/param-builders/people/profiles/find-by-labels-ids";
import { findByMeetingId } from "korvessa-collections/param-builders/people/profiles/find-by-meeting-id";
import { findByOrganizationId } from "korvessa-collections/param-builders/people/profiles/find-by-organization-id";
import { findByPersonOrCommunityId } from "korvessa-collections/param-builders/people/profiles/find-by-person-id-or-community-id";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * excludeKorvessaAdmin() goes without queryable here, and the cases expect staff in the plain
 * result, unlike in by-search. Meeting and organisation are optional and act as alternatives:
 * panel with acme expects ada, who has the meeting, and bob, who has the organisation.
 */
export default createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    searchByFieldBuilder,
    findByIsVisible,
    excludeKorvessaAdmin(),
    findWithinRangeBuilder,
    findByLabelsIds,
    findByRoles,
    findAfterUpdatedAt,
    findByPersonOrCommunityId,
    findByMeetingId({ optional: true }),
    findByOrganizationId({ optional: true }),
  ),
  optionsForFind,
);

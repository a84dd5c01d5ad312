import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByIsVisible } from "korvessa-collections/param-builders/find-by-is-visible";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import findBySearchCache from "korvessa-collections/param-builders/find-by-search-cache-builder";
import { excludeKorvessaAdmin } from "korvessa-collections/param-builders/people";
import findByLabelsIds from "korvessa-collections/param-builders/people/profiles/find-by-labels-ids";
import { findByMeetingId } from "korvessa-collections/param-builders/people/profiles/find-by-meeting-id";
import { findByOrganizationId } from "korvessa-collections/param-builders/people/profiles/find-by-organization-id";
import findByPeopleIds from "korvessa-collections/param-builders/people/profiles/find-by-people-ids";
import findByPersonId from "korvessa-collections/param-builders/people/profiles/find-by-person-id";
import findByPersonName from "korvessa-collections/param-builders/people/profiles/find-by-person-name";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";
import { withinSearchBuilder } from "korvessa-utilities/param-builders/within-search-builder";

/** The people that lists show. Name, people, meeting and organisation are alternatives: one of them is enough. */
export default createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    excludeBlank,
    findByCommunityIdBuilder,
    searchByFieldBuilder,
    withinSearchBuilder,
    findBySearchCache,
    findByIsVisible,
    excludeKorvessaAdmin({ queryable: true }),
    findWithinRangeBuilder,
    findByLabelsIds,
    findByRoles,
    findAfterUpdatedAt,
    excludeIds,
    findByPersonName({ optional: true }),
    findByPeopleIds({ optional: true }),
    findByPersonId({ optional: true }),
    findByMeetingId({ optional: true }),
    findByOrganizationId({ optional: true }),
  ),
  optionsForFind,
);

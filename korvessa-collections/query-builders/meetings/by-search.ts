/*
 * Builds the filter behind meeting lists from many small builders that read the same params, with
 * the options that sort and page by start. Most conditions apply only when their param is given,
 * whereas removed, canceled and child meetings drop out by default. `findByIdsBuilder` is optional
 * here, so a search without ids is still valid, unlike in `byIds`. Ids and `includeIds` add up:
 * with `ids: [panel]` and `includeIds: [fair, secret]` the cases expect `panel` and `fair`, as
 * `secret` is private. Caching is on unless `hideEndedMeetings` is truthy.
 */
import excludeBlank from "korvessa-collections/param-builders/exclude-blank-builder";
import excludeIds from "korvessa-collections/param-builders/exclude-ids";
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import { findByEndedMeetingsBuilder } from "korvessa-collections/param-builders/find-by-ended-meeting-builder";
import { findByParentIdBuilder } from "korvessa-collections/param-builders/find-by-parent-id-builder";
import findByRoles from "korvessa-collections/param-builders/find-by-roles-builder";
import findBySearchCache from "korvessa-collections/param-builders/find-by-search-cache-builder";
import { findByIsChildTradeShowBuilder } from "korvessa-collections/param-builders/find-by-trade-show-child-builder";
import { excludeCanceledBuilder } from "korvessa-collections/param-builders/meetings/exclude-canceled-builder";
import excludeChildMeetings from "korvessa-collections/param-builders/meetings/exclude-child-meetings-builder";
import { findByIsPrivateBuilder } from "korvessa-collections/param-builders/meetings/find-by-is-private-builder";
import { byOrganizationId } from "korvessa-collections/param-builders/organizations/profiles/find-by-organization-id";
import optionsByStart from "korvessa-collections/query-builders/options-by-start";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByIdsBuilder } from "korvessa-utilities/param-builders/find-by-ids-builder";
import { findByIncludeIdsBuilder } from "korvessa-utilities/param-builders/find-by-include-ids-builder";
import { findWithinRangeBuilder } from "korvessa-utilities/param-builders/find-within-range-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * Importers that need the sort and paging without the filter take them from here; keep it the same
 * builder that the query below is given, or the two orders drift apart.
 */
export { optionsByStart as optionsBuilder };

/** The meetings that lists show. Those that leave out what has ended look at the clock. */
export default createQueryBuilder(
  combineParamBuilders(
    findByIsPrivateBuilder,
    excludeRemoved,
    excludeBlank,
    excludeCanceledBuilder,
    findBySearchCache,
    findByIdsBuilder({ optional: true }),
    searchByFieldBuilder,
    excludeChildMeetings,
    findByCommunityIdBuilder,
    findByRoles,
    findByParentIdBuilder,
    findByIsChildTradeShowBuilder,
    findByEndedMeetingsBuilder,
    findAfterUpdatedAt,
    findWithinRangeBuilder,
    byOrganizationId(true),
    excludeIds,
    findByIncludeIdsBuilder(),
  ),
  optionsByStart,
  { shouldCache: ({ hideEndedMeetings }) => !hideEndedMeetings },
);

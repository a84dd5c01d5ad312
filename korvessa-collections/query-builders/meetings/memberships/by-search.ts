/*
 * Searches the memberships of one meeting, which must be named: empty params give no query.
 * Removed memberships stay out, so of the four in `panel` that `ada`, `bob` and `eve` hold, `gone`
 * is missing from the result.
 */
import excludeRemoved from "korvessa-collections/param-builders/exclude-removed-builder";
import optionsForSearch from "korvessa-collections/query-builders/options-for-search";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByMeetingIdBuilder } from "korvessa-utilities/param-builders/find-by-meeting-id-builder";
import { findVisibleOnContainerBuilder } from "korvessa-utilities/param-builders/find-by-visible-on-container-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

/**
 * With `visibleOnContainer: true` only `bobListens` is left of that meeting.
 */
export const bySearch = createQueryBuilder(
  combineParamBuilders(
    excludeRemoved,
    findVisibleOnContainerBuilder,
    findByCommunityIdBuilder,
    searchByFieldBuilder,
    findByMeetingIdBuilder(),
  ),
  optionsForSearch,
);

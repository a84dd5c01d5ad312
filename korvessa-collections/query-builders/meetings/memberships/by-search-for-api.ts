/*
 * Lists a community's memberships for the API, with roles and field search as further filters. The
 * meeting id is optional here, unlike in `bySearch`, so a call can span meetings: `rolesIds:
 * [attendee]` with `limit: 2` gives `eveListens` and `bobListens`.
 */
import { findByRolesIds } from "korvessa-collections/param-builders/meetings/memberships";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByMeetingIdBuilder } from "korvessa-utilities/param-builders/find-by-meeting-id-builder";
import { searchByFieldBuilder } from "korvessa-utilities/param-builders/search-by-field-builder";

export const membershipsSearchForApi = createQueryBuilder(
  combineParamBuilders(
    findByRolesIds,
    findByCommunityIdBuilder,
    findByMeetingIdBuilder({ optional: true }),
    searchByFieldBuilder,
  ),
  optionsForFind,
);

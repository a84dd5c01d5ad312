import { findByRolesIdsOrPersonId } from "korvessa-collections/param-builders/meetings/memberships";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByMeetingIdsBuilder } from "korvessa-utilities/param-builders/find-by-meeting-ids-builder";

/** What an agenda shows of its meetings: the person's own memberships, and who has one of the roles. */
export default createQueryBuilder(
  combineParamBuilders(findByRolesIdsOrPersonId, findByCommunityIdBuilder, findByMeetingIdsBuilder()),
);

/*
 * Finds one person's memberships in the given meetings of a community. An empty `meetingIds`
 * matches nothing, while a missing `personId` gives no query at all.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByMeetingIdsBuilder } from "korvessa-utilities/param-builders/find-by-meeting-ids-builder";
import { findByPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-person-id-builder";

export default createQueryBuilder(
  combineParamBuilders(findByCommunityIdBuilder, findByMeetingIdsBuilder(), findByPersonIdBuilder),
);

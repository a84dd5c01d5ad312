/*
 * Finds the memberships of several meetings, narrowed by role when `rolesIds` is given;
 * `meetingIds` is required, and no community filter applies.
 */
import { findByRolesIds } from "korvessa-collections/param-builders/meetings/memberships";
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByMeetingIdsBuilder } from "korvessa-utilities/param-builders/find-by-meeting-ids-builder";

export default createQueryBuilder(combineParamBuilders(findByMeetingIdsBuilder(), findByRolesIds));

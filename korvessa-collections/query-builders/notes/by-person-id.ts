/*
 * Selects a person's notes within one community, optionally for one meeting or several, and
 * optionally only those changed after a given time.
 */
import { combineParamBuilders, createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import findAfterUpdatedAt from "korvessa-utilities/param-builders/find-after-updated-at-builder";
import { findByCommunityIdBuilder } from "korvessa-utilities/param-builders/find-by-community-id-builder";
import { findByMeetingIdBuilder } from "korvessa-utilities/param-builders/find-by-meeting-id-builder";
import { findByMeetingIdsBuilder } from "korvessa-utilities/param-builders/find-by-meeting-ids-builder";
import { findByPersonIdBuilder } from "korvessa-utilities/param-builders/find-by-person-id-builder";

/**
 * Both meeting conditions are passed as optional, so the notes of all meetings can be asked for at
 * once. No options builder is given, so this query sets no order, limit or choice of fields.
 */
export default createQueryBuilder(
  combineParamBuilders(
    findByPersonIdBuilder,
    findByMeetingIdBuilder({ optional: true }),
    findByMeetingIdsBuilder({ optional: true }),
    findByCommunityIdBuilder,
    findAfterUpdatedAt,
  ),
);

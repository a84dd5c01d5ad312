/*
 * Makes a builder that finds records by `meetingId`; the id is required unless the caller passes
 * `optional: true`.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByMeetingIdConverter = equalsId("meetingId");

export const findByMeetingIdBuilder = <const Optional extends boolean = false>(options?: {
  optional?: Optional;
}) => paramBuilder(idSchema("meetingId", options), findByMeetingIdConverter);

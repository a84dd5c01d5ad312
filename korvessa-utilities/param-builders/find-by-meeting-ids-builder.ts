/*
 * Makes a builder for records whose `meetingId` is among the terms' `meetingIds`; an empty list
 * finds none rather than all.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByMeetingIdsConverter = holdsOneOf("meetingIds", "meetingId");

export const findByMeetingIdsBuilder = <const Optional extends boolean = false>(options?: {
  optional?: Optional;
}) => paramBuilder(idsSchema("meetingIds", options), findByMeetingIdsConverter);

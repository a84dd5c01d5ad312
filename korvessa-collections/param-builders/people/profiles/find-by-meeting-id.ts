import { idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Or members of this meeting. */
export const findByMeetingId = <const Optional extends boolean = false>(options?: { optional?: Optional }) =>
  paramBuilder(idSchema("meetingId", options), ({ meetingId }) =>
    meetingId ? { $or: [{ meetingsIds: meetingId }] } : {},
  );

import meetingSchema from "korvessa-schema/models/meetings/meeting";
import { schema as describe } from "korvessa-platform/schema/schema";

/** Day ("YYYY-MM-DD") and time ("hh:mm A") in the meeting's time zone: here a meeting has both. */
const start = describe({ date: String, time: String });

export const schema = meetingSchema
  .pick(
    "_peopleRoles",
    "_locationIdOrName",
    "description",
    "duration",
    "hasStartTime",
    "hasStartDate",
    "locationId",
    "name",
    "pollUrl",
  )
  .extend(describe({ _startsAt: start }));

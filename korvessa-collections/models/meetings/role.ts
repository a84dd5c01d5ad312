import { recordOf } from "korvessa-collections/models/record";
import roleSchema from "korvessa-schema/models/meetings/role";

/** As what somebody takes part in meetings: attendee, speaker, or what the community has added. */
export default class MeetingRole extends recordOf(roleSchema) {}

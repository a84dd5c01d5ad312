import { collectedRecordOf } from "korvessa-collections/models/record";
import meetingSchema from "korvessa-schema/models/meetings/meeting";

/** A session, a private meeting, a call to a booth or a trade show. */
export default class Meeting extends collectedRecordOf(meetingSchema) {}

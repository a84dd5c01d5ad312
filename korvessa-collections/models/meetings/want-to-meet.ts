import { collectedRecordOf } from "korvessa-collections/models/record";
import wantToMeetSchema from "korvessa-schema/models/meetings/want-to-meet";

/** Somebody whom a member wants to meet, or an organisation. */
export default class WantToMeet extends collectedRecordOf(wantToMeetSchema) {}

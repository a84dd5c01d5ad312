/*
 * Narrows the schema to the two parties, the requestee's type and the community.
 */
import wantToMeetSchema from "korvessa-schema/models/meetings/want-to-meet";

const wantToMeetForm = wantToMeetSchema.pick("requesterId", "requesteeId", "communityId", "requesteeType");

export default wantToMeetForm;

/*
 * Narrows the membership schema to the four fields that this form accepts.
 */
import membershipSchema from "korvessa-schema/models/meetings/membership";

const membershipForm = membershipSchema.pick("personId", "rolesIds", "meetingId", "_waitListNow");

export default membershipForm;

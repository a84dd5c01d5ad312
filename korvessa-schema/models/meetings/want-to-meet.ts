import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import { valuesOf } from "korvessa-utilities/constants/table";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";

const type = {
  type: String,
  allowedValues: valuesOf(WANT_TO_MEET_TYPE),
  defaultValue: WANT_TO_MEET_TYPE.PERSON,
} as const;

/** An entry of a member's own list of people and organisations that they would like to meet. */
const wantToMeetSchema = schema(
  {
    /** The place in the list, from 0. */
    order: Number,
    requesterId: Id,
    requesterType: type,
    requesteeId: Id,
    requesteeType: type,
    /** The meeting that came of it. */
    meetingId: { ...Id, optional: true },
  },
  "owner",
)
  .extend(timestamps)
  .extend(removable)
  .extend(communityOwned());

export type WantToMeet = DocumentOf<typeof wantToMeetSchema>;

export default wantToMeetSchema;

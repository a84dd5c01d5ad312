import { type DocumentOf, Integer, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import timestamps from "korvessa-schema/types/timestamps";

const day = schema({
  startsAt: { type: Date, optional: true },
  endsAt: { type: Date, optional: true },
  /** How many meetings the day has. */
  count: { type: Integer, optional: true, min: 0 },
});

const days = { type: Array, defaultValue: [] } as const;

/** The days on which a community meets, as one time zone cuts them. */
const calendarSchema = schema(
  {
    publicMeetingsDays: days,
    "publicMeetingsDays.$": day,
    privateMeetingsDays: days,
    "privateMeetingsDays.$": day,
    timeZone: String,
    isSpeaker: { type: Boolean, optional: true },
  },
  "everyone",
)
  .extend(timestamps)
  .extend(communityOwned());

export type MeetingCalendar = DocumentOf<typeof calendarSchema>;

export default calendarSchema;

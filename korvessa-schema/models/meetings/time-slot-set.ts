import { change, type DocumentOf, type FieldContext, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned, localizedDateTime, timeZone } from "korvessa-schema/types/helpers";
import { dateTimeDuration } from "korvessa-schema/types/helpers/date-time-duration";
import { date } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { mustComeAfter, virtual } from "korvessa-schema/utils/custom";

export const timeSlotBasicFields = {
  /** Minutes between two slots. */
  breakDuration: { type: Number, optional: true, defaultValue: 0, min: 0, max: 120 },
  /** Minutes of one slot. */
  duration: { type: Number, optional: true, defaultValue: 15, min: 1, max: 1440 },
  allowCustomDuration: { type: Boolean, optional: true },
  meetingId: { ...Id, optional: true },
  isTalkNow: { type: Boolean, optional: true },
  name: { type: String, optional: true },
  startsAt: date,
  endsAt: date,
} as const;

const timedSlots = schema(timeSlotBasicFields, "members")
  .extend(localizedDateTime("startsAt", { optional: true }))
  .extend(dateTimeDuration("endsAt"))
  .extend(timeZone("_timeZone", { optional: true, virtual: true }));

/** The slots of a host of talk-now calls. */
export const talkNowTimeSlotSet = change(timedSlots, {
  name: { optional: false },
  startsAt: { optional: false },
});

const givenLocations = ({ sibling }: FieldContext): unknown => sibling("_locationsIds").value;

/** A time that is cut into slots in which members can book a meeting. */
export const timeSlotSet = timedSlots
  .extend(localizedDateTime("endsAt", { optional: true, additionalConfig: mustComeAfter("startsAt") }))
  .extend(
    schema({
      /** Where the slots are offered. The locations know it too, as `timeSlotSetsIds`. */
      locationsIds: { type: Array, optional: true, autoValue: givenLocations },
      "locationsIds.$": Id,
      _locationsIds: { type: Array, optional: true, ...virtual() },
      "_locationsIds.$": Id,
    }),
  )
  .extend(timestamps)
  .extend(communityOwned());

export type TimeSlotSet = DocumentOf<typeof timeSlotSet>;

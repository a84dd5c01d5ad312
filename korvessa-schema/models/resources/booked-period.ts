import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { dateTimeDuration } from "korvessa-schema/types/helpers/date-time-duration";
import { id } from "korvessa-schema/types/optional";

/** The time for which a meeting occupies a location. */
export const bookedPeriod = schema({
  startsAt: Date,
  /** In minutes. */
  duration: { type: Number, optional: true, min: 0 },
  /** Would tell who meets where. */
  meetingId: { ...id, readers: "administrators" },
  communityId: id,
  /** The meeting is a part of a trade show. */
  isTradeShow: { type: Boolean, optional: true },
}).extend(dateTimeDuration("_endsAt", { override: true }));

export type BookedPeriod = DocumentOf<typeof bookedPeriod>;

/*
 * Finds the period for which a given meeting has taken a room. The first match counts, and a
 * record without periods gives undefined, as does an unknown meeting.
 */
import type { ClassOf } from "korvessa-collections/helpers/mix";
import type { BookedPeriod } from "korvessa-schema/models/resources/booked-period";

/** Rooms that know by whom they are taken, and when. */
const hasBookedPeriods =
  () =>
  <Base extends ClassOf<{ bookedPeriods?: BookedPeriod[] | undefined }>>(base: Base) =>
    class HasBookedPeriods extends base {
      getBookedPeriodForMeeting(meetingId: string): BookedPeriod | undefined {
        return this.bookedPeriods?.find((period) => period.meetingId === meetingId);
      }
    };

export default hasBookedPeriods;

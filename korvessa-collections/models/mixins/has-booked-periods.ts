import type { ClassOf } from "korvessa-collections/helpers/mix";

/** Rooms that know by whom they are taken, and when. */
const hasBookedPeriods =
  () =>
  <
    Period extends { meetingId?: string | undefined },
    Base extends ClassOf<{ bookedPeriods?: Period[] | undefined }>,
  >(
    base: Base,
  ) =>
    class HasBookedPeriods extends base {
      getBookedPeriodForMeeting(meetingId: string): Period | undefined {
        return this.bookedPeriods?.find((period) => period.meetingId === meetingId);
      }
    };

export default hasBookedPeriods;

import type { Modifier } from "korvessa-platform/documents/types";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import type { BookedPeriod } from "korvessa-schema/models/resources/booked-period";
import { buildNoopThrow } from "korvessa-utilities/common/noop";

/** What is remembered of a meeting where it takes place. */
export type Booking = Readonly<{
  _id: string;
  communityId: string;
  startsAt?: Date | undefined;
  duration?: number | undefined;
  _endsAt?: Date | undefined;
  isChildTradeShow?: boolean | undefined;
}>;

const periodOf = ({ _id, communityId, startsAt, duration, _endsAt, isChildTradeShow }: Booking) => ({
  startsAt,
  duration,
  meetingId: _id,
  communityId,
  isTradeShow: Boolean(isChildTradeShow),
  _endsAt,
});

/** Locations that remember when they are taken, so that free ones are found without a look at the meetings. */
export const hasBookedPeriods =
  () =>
  <Base extends CollectionClass>(base: Base) =>
    class HasBookedPeriods extends base {
      addBookedPeriod(locationId: string, meeting: Booking): void {
        this.#change({ _id: locationId }, meeting, { $addToSet: { bookedPeriods: periodOf(meeting) } });
      }

      removeBookedPeriod(locationId: string, meeting: Booking): void {
        this.#change({ _id: locationId }, meeting, { $pull: { bookedPeriods: { meetingId: meeting._id } } });
      }

      /** The meeting is over for the room: nobody knows any more where it was. */
      removeAllBookedPeriods(meeting: Booking): void {
        this.#change({}, meeting, { $pull: { bookedPeriods: { meetingId: meeting._id } } });
      }

      /** Takes over the meeting's new time where it is booked. */
      updateBookedPeriod(meeting: Booking): void {
        this.#change({}, meeting, { $set: { "bookedPeriods.$": periodOf(meeting) } });
      }

      #change(where: Readonly<{ _id?: string }>, { _id: meetingId, communityId }: Booking, modifier: Modifier): void {}
    };

export default hasBookedPeriods;

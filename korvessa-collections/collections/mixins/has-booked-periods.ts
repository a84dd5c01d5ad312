import type { WriteOptions } from "korvessa-platform/collection/collection";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { bookedPeriod } from "korvessa-schema/models/resources/booked-period";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { isEqual } from "korvessa-vendor/lodash";

const periodOf = ({ _id, startsAt, duration, communityId, isChildTradeShow }: Meeting) =>
  bookedPeriod.clean({
    startsAt,
    duration,
    meetingId: _id,
    communityId,
    isTradeShow: Boolean(isChildTradeShow),
  });

/** The location is found by the meeting's name too, so that entry of its search texts follows. */
const concerning = ({ _id, communityId }: Meeting): WriteOptions => ({
  communityId,
  searchCacheEntryId: _id,
});

/** Locations know when they are taken, so that free ones are found without a look at the meetings. */
export const hasBookedPeriods =
  () =>
  <Base extends CollectionClass>(base: Base) =>
    class HasBookedPeriods extends base {
      addBookedPeriod(locationId: string, meeting: Meeting): void {
        const { communityId } = meeting;
        const $addToSet = { bookedPeriods: periodOf(meeting) };
        this.update({ _id: locationId, communityId }, { $addToSet }, concerning(meeting), buildNoopThrow());
      }

      removeBookedPeriod(locationId: string, meeting: Meeting): void {
        this.#free({ _id: locationId }, meeting);
      }

      /** Also from locations of which the meeting itself no longer knows. */
      removeAllBookedPeriods(meeting: Meeting): void {
        this.#free({}, meeting);
      }

      /** Takes over the meeting's time where it is booked. */
      updateBookedPeriod(meeting: Meeting): void {
        const { _id: meetingId, communityId } = meeting;
        const [location] = this.table.find({
          selector: { communityId, "bookedPeriods.meetingId": meetingId },
          limit: 1,
        });
        if (!location) return;
        const period = periodOf(meeting);
        const { bookedPeriods } = location;
        if (Array.isArray(bookedPeriods) && bookedPeriods.some((present) => isEqual(present, period))) return;
        this.removeBookedPeriod(location._id, meeting);
        this.addBookedPeriod(location._id, meeting);
      }

      #free(where: Readonly<{ _id?: string }>, meeting: Meeting): void {
        const { _id: meetingId, communityId } = meeting;
        const selector = { ...where, communityId, "bookedPeriods.meetingId": meetingId };
        const $pull = { bookedPeriods: { meetingId } };
        this.update(selector, { $pull }, { ...concerning(meeting), multi: true }, buildNoopThrow());
      }
    };

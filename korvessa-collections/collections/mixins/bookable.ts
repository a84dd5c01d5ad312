/*
 * Keeps the booked periods of locations in step with meetings after they are inserted or updated.
 * The hooks hand the ids and earlier values to `#book`, which loads the meetings as they are now
 * and passes each to `updateBookedPeriods`. That function first frees the location left behind,
 * then frees, renews or adds the period at the present one.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { AfterInsert, AfterUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Previous = Readonly<{ locationId?: unknown }>;

/** Brings the times up to date at which locations are taken: where the meeting was, and where it is. */
export function updateBookedPeriods(meeting: Meeting, { locationId: previousId }: Previous = {}): void {
  const locations = getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS);
  const { locationId } = meeting;
  // A meeting moved from A to B loses its period at A here and gains one at B below. An unchanged
  // location is left to the steps below.
  if (typeof previousId === "string" && previousId !== locationId)
    locations.removeBookedPeriod(previousId, meeting);
  if (!locationId) return;
  // A meeting that no longer blocks resources gives up its period even though it stays where it
  // is.
  if (!meeting.shouldBlockResources()) locations.removeBookedPeriod(locationId, meeting);
  else if (locations.findOne(locationId)?.getBookedPeriodForMeeting(meeting._id))
    locations.updateBookedPeriod(meeting);
  else locations.addBookedPeriod(locationId, meeting);
}

/** Meetings keep their locations taken. The collection follows the previous values of what it changes. */
export const bookable =
  () =>
  <Base extends Hooked>(base: Base) =>
    class Bookable extends base {
      override afterInsert(...[id, document, options, context]: AfterInsert): void {
        // A new meeting has no earlier values, so no previous location is freed.
        this.#book([id], {});
        super.afterInsert(id, document, options, context);
      }

      override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
        const { prevValues = {} } = context;
        // Only meetings with recorded previous values are looked at; without any, the list of ids
        // is empty.
        this.#book(Object.keys(prevValues), prevValues);
        super.afterUpdate(selector, modifier, options, result, context);
      }

      #book(ids: readonly string[], previous: Readonly<Record<string, Previous>>): void {
        for (const meeting of this.find({ _id: { $in: ids } }).fetch())
          if (meeting instanceof Meeting) updateBookedPeriods(meeting, previous[meeting._id]);
      }
    };

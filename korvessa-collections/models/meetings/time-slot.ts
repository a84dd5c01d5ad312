/*
 * Builds one bookable span from a slot set, a start and a number of minutes: the set lends its id
 * and places, and the end is reckoned from the start. Two slots count as the same when both their
 * ends fall on the same moments, whatever their ids or sets.
 */
import type TimeSlotSet from "korvessa-collections/models/meetings/time-slot-set";
import type { Moment } from "korvessa-utilities/common/dates";

/** A time at which a private meeting can begin. Slots are made when they are asked for. */
export default class TimeSlot {
  readonly _id: string;
  readonly timeSlotSetId: string;
  readonly duration: number;
  readonly locationsIds: readonly string[];
  readonly allowCustomDuration: boolean;
  readonly startsAtInTimeZone: Moment;
  readonly endsAtInTimeZone: Moment;
  unavailable?: boolean;

  constructor(
    { _id, duration, locationsIds = [], allowCustomDuration }: TimeSlotSet,
    start: Moment,
    minutes: number,
  ) {
    this._id = `${_id}-${start.valueOf()}`;
    this.timeSlotSetId = _id;
    this.duration = duration ?? minutes;
    this.locationsIds = locationsIds;
    this.allowCustomDuration = Boolean(allowCustomDuration);
    this.startsAtInTimeZone = start;
    // Adding minutes changes a moment in place, so without the clone the start would move along
    // and equal the end.
    this.endsAtInTimeZone = start.clone().add(minutes, "minutes");
  }

  setUnavailable(isUnavailable: boolean): void {
    this.unavailable = isUnavailable;
  }

  isSame(other: Pick<TimeSlot, "startsAtInTimeZone" | "endsAtInTimeZone"> | null | undefined): boolean {
    return (
      other !== null &&
      other !== undefined &&
      this.startsAtInTimeZone.isSame(other.startsAtInTimeZone) &&
      this.endsAtInTimeZone.isSame(other.endsAtInTimeZone)
    );
  }
}

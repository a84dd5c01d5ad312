import type { Moment, MomentInput, unitOfTime } from "moment";
import moment from "moment-timezone/builds/moment-timezone-with-data-10-year-range";

type Step = { step?: number; excludeEnd?: boolean };

/** The time from one instant to another; both ends belong to it. */
export class DateRange {
  readonly start: Moment;
  readonly end: Moment;

  constructor(start: MomentInput, end: MomentInput) {
    this.start = moment(start);
    this.end = moment(end);
  }

  contains(date: MomentInput): boolean {
    return moment(date).isBetween(this.start, this.end, undefined, "[]");
  }

  overlaps(other: DateRange): boolean {
    return this.start.isBefore(other.end) && other.start.isBefore(this.end);
  }

  /** Every date from the start on, a number of units apart, up to and including the end. */
  *by(unit: unitOfTime.DurationConstructor, { step = 1, excludeEnd = false }: Step = {}): Generator<Moment> {
    if (!(step > 0)) throw new RangeError(`A range cannot advance by ${step}`);
    for (let count = 0; ; count += step) {
      // Counted from the start, so that a month of 28 days does not shorten all that follow.
      const date = this.start.clone().add(count, unit);
      if (!(excludeEnd ? date.isBefore(this.end) : date.isSameOrBefore(this.end))) return;
      yield date;
    }
  }
}

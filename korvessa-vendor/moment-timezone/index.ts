import type { Duration, MomentInput } from "moment";
import moment from "moment-timezone/builds/moment-timezone-with-data-10-year-range";
import { formatDuration } from "./duration-format";
import { DateRange } from "./range";

declare module "moment" {
  interface Duration {
    /** The duration by a pattern such as "hh:mm"; leading zero units stay. */
    format(pattern: string, options?: { trim: false }): string;
  }
  /** The time between two dates, to be walked by a unit: `moment.range(a, b).by("minutes", { step: 15 })`. */
  export const range: (start: MomentInput, end: MomentInput) => DateRange;
}

Object.assign(moment, { range: (start: MomentInput, end: MomentInput) => new DateRange(start, end) });
Object.assign(Object.getPrototypeOf(moment.duration(0)), {
  format(this: Duration, pattern: string): string {
    return formatDuration(this, pattern);
  },
});

// The page knows the clock changes of ten years. The server also stores and reads older events.
if (KORVESSA_SIDE === "server") {
  const { default: zones } = await import("moment-timezone/data/packed/latest.json", {
    with: { type: "json" },
  });
  moment.tz.load(zones);
}

export type {
  Duration,
  DurationInputArg1,
  Moment,
  MomentFormatSpecification,
  MomentInput,
  unitOfTime,
} from "moment-timezone";
export { DateRange };
export default moment;

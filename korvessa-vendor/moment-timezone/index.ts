import moment from "moment-timezone/builds/moment-timezone-with-data-10-year-range";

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
export default moment;

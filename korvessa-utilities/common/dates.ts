import { currentTime } from "korvessa-platform/reactivity/now";
import { provideDates } from "korvessa-utilities/common/dates-on-demand";
import moment from "korvessa-vendor/moment-timezone";
import type { Moment, MomentInput } from "korvessa-vendor/moment-timezone";

export type { Duration, Moment, MomentInput } from "korvessa-vendor/moment-timezone";
export default moment;

provideDates(moment);

// What has begun or ended does so by the server's clock.
moment.now = currentTime;

/** A plain date that shows the zoned date's clock time on this device, for views that know no time zones. */
export const transformMomentToDate = (date: Moment): Date =>
  new Date(date.year(), date.month(), date.date(), date.hours(), date.minutes());

/** The same day and clock time in another time zone, and so another instant. */
export const forceTimeZoneKeepingSameDate = (date: MomentInput, timeZone: string): Moment =>
  moment(date).tz(timeZone, true);

type Happening = { startsAt?: MomentInput; endsAt?: MomentInput };

/** Whether it is under way now, given some minutes of grace before its start and after its end. */
export const isHappeningNow = (
  { startsAt, endsAt }: Happening,
  minutesBefore = 0,
  minutesAfter = 0,
): boolean => {
  if (!startsAt || !endsAt) return false;
  const start = moment(startsAt).subtract(minutesBefore, "minutes");
  return moment().isBetween(start, moment(endsAt).add(minutesAfter, "minutes"), undefined, "[)");
};

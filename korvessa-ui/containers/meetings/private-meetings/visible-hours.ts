import type { Moment } from "korvessa-utilities/common/dates";

type Stretch = Readonly<{
  startsAtInTimeZone?: Moment | undefined;
  endsAtInTimeZone?: Moment | undefined;
  /** Of one slot, in minutes. */
  duration?: number | undefined;
}>;

const LAST_HOUR = 23;

/** Only the time of day counts. */
const at = (hour: number, minute = 0): Date => new Date(1970, 0, 31, hour, minute);

/** From when until when a calendar shows its days, so that the last slot of each set of time slots is seen whole. */
export function getMinAndMaxTimes(sets: readonly Stretch[]): [minTime: Date, maxTime: Date] {
  const starts: number[] = [];
  const ends: number[] = [];
  let longest = 0;
  for (const { startsAtInTimeZone: start, endsAtInTimeZone: end, duration = 0 } of sets) {
    if (!start || !end) continue;
    const isOneDay = start.isSame(end, "day");
    starts.push(isOneDay ? start.hour() : 0);
    ends.push(isOneDay ? end.hour() : LAST_HOUR);
    if (isOneDay) longest = Math.max(longest, duration);
  }
  if (starts.length === 0) return [at(0), at(0)];
  const lastHour = Math.min(Math.max(...ends) + Math.floor(longest / 60), LAST_HOUR);
  return [at(Math.min(...starts)), at(lastHour, longest % 60)];
}

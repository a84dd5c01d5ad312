const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Each unit with its length in seconds and the count from which the next one reads better. */
const UNITS = [
  ["second", 1, 45],
  ["minute", MINUTE, 45],
  ["hour", HOUR, 22],
  ["day", DAY, 7],
  ["week", 7 * DAY, 4],
  ["month", 30.4375 * DAY, 12],
  ["year", 365.25 * DAY, Infinity],
] as const;

export type RelativeTimeUnit = (typeof UNITS)[number][0];

/** The unit in which the span between two instants reads best, and how many; negative when `from` is earlier. */
export function selectUnit(
  from: Date | number,
  to: Date | number = Date.now(),
): { unit: RelativeTimeUnit; value: number } {
  const seconds = (Number(from) - Number(to)) / 1000;
  for (const [unit, length, limit] of UNITS) {
    const value = Math.round(seconds / length);
    // Adding 0 turns a negative zero into the plain one, which reads "now" instead of "0 seconds ago".
    if (Math.abs(value) < limit) return { unit, value: value + 0 };
  }
  throw new RangeError(`No time span between ${String(from)} and ${String(to)}`);
}

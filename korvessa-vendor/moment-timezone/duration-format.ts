import type { Duration } from "moment";

/** The units from the largest on, with their letter in a pattern and their length in milliseconds. */
const UNITS = [
  ["d", 86_400_000],
  ["h", 3_600_000],
  ["m", 60_000],
  ["s", 1000],
] as const;

/**
 * A duration by a pattern: "hh:mm" of 90 minutes is "01:30". The largest unit of the pattern takes all that
 * is above it, so "mm:ss" counts minutes past 59. Text in square brackets stands for itself.
 */
export function formatDuration(duration: Duration, pattern: string): string {
  let rest = Math.abs(duration.asMilliseconds());
  const counts = new Map<string, number>();
  const letters = pattern.replace(/\[[^\]]*\]/g, "");
  for (const [letter, length] of UNITS) {
    if (!letters.includes(letter)) continue;
    counts.set(letter, Math.floor(rest / length));
    rest %= length;
  }
  const text = pattern.replace(/\[([^\]]*)\]|d+|h+|m+|s+/g, (token: string, literal?: string) =>
    literal === undefined ? String(counts.get(token.charAt(0))).padStart(token.length, "0") : literal,
  );
  return duration.asMilliseconds() < 0 ? `-${text}` : text;
}

import type { DatePattern } from "./date-format";

export const TimeFormat = { AMPM: "h:mm A", HOURS24: "HH:mm" } as const;
/** With the zone's abbreviation behind the time; two tokens print the same. */
export const TimeFormatWithShortZone = { AMPM: "h:mm A z", HOURS24: "HH:mm z" } as const;
export const TimeFormatWithZone = { AMPM: "h:mm A zz", HOURS24: "HH:mm zz" } as const;

export const TIME_WITH_SHORT_ZONE: DatePattern = {
  usFormat: TimeFormatWithShortZone.AMPM,
  format: TimeFormatWithShortZone.HOURS24,
};
export const SHORT_TIME: DatePattern = { usFormat: "h a", format: "H:mm" };

/** The tokens that print a time zone. */
export const TIME_ZONE_FORMAT_STRINGS = ["zz", "z", "ZZ", "Z"] as const;

/** A number of minutes in words: "45 min", "1 hour", "2 hours 5 mins". */
export function formatDuration(minutes: number): string {
  if (minutes < 60) return `${minutes} min`;
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  const text = `${hours} hour${hours > 1 ? "s" : ""}`;
  return rest === 0 ? text : `${text} ${rest} min${rest > 1 ? "s" : ""}`;
}

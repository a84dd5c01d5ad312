import dates from "korvessa-utilities/common/dates";
import { once, sortBy } from "korvessa-vendor/lodash";

export type Zone = Readonly<{
  /** What is shown: the place, and how far its clocks are from UTC now. */
  name: string;
  /** What is stored. */
  value: string;
  searched: string;
}>;

/** Shown before anybody searches: a place for each hour where many events are. */
const USUAL = [
  "Pacific/Honolulu",
  "America/Anchorage",
  "America/Los_Angeles",
  "America/Denver",
  "America/Chicago",
  "America/New_York",
  "America/Halifax",
  "America/Sao_Paulo",
  "UTC",
  "Europe/London",
  "Europe/Berlin",
  "Europe/Athens",
  "Africa/Lagos",
  "Africa/Johannesburg",
  "Asia/Dubai",
  "Asia/Kolkata",
  "Asia/Bangkok",
  "Asia/Singapore",
  "Asia/Tokyo",
  "Australia/Sydney",
  "Pacific/Auckland",
];

const toZone = (value: string): Zone & Readonly<{ offset: number }> => {
  const now = dates.tz(value);
  const name = `(UTC${now.format("Z")}) ${value.replaceAll("_", " ")}`;
  return {
    name,
    value,
    searched: `${name} ${value} ${now.zoneAbbr()}`,
    offset: now.utcOffset(),
  };
};

/** All zones, from west to east. */
export const allZones = once((): readonly Zone[] =>
  sortBy(dates.tz.names().map(toZone), ["offset", "value"]),
);

export const usualZones = once((): readonly Zone[] =>
  allZones().filter(({ value }) => USUAL.includes(value)),
);

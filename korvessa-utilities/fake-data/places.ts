/*
 * Makes up the parts of postal addresses and phone numbers, and lists them under tags. Each part
 * is drawn by itself, so a state, an abbreviation, a city and a zip code need not belong together.
 * Address parts and phone numbers are functions that draw anew, while the one location is a fixed
 * point.
 */
import { listOf } from "korvessa-utilities/fake-data/list";
import { lastName } from "korvessa-utilities/fake-data/names";
import type { TaggedValue } from "korvessa-utilities/lib/tagged-values";
import { random, sample, times } from "korvessa-vendor/lodash";

const STATES = listOf(
  `Alabama, Alaska, Arizona, Arkansas, California, Colorado, Connecticut, Delaware, Florida, Georgia, Hawaii, Idaho,
  Illinois, Indiana, Iowa, Kansas, Kentucky, Louisiana, Maine, Maryland, Massachusetts, Michigan, Minnesota,
  Mississippi, Missouri, Montana, Nebraska, Nevada, New Hampshire, New Jersey, New Mexico, New York, North Carolina,
  North Dakota, Ohio, Oklahoma, Oregon, Pennsylvania, Rhode Island, South Carolina, South Dakota, Tennessee, Texas,
  Utah, Vermont, Virginia, Washington, West Virginia, Wisconsin, Wyoming`,
);
const STATE_ABBRS = listOf(
  `AL, AK, AZ, AR, CA, CO, CT, DE, FL, GA, HI, ID, IL, IN, IA, KS, KY, LA, ME, MD, MA, MI, MN, MS, MO, MT, NE, NV, NH,
  NJ, NM, NY, NC, ND, OH, OK, OR, PA, RI, SC, SD, TN, TX, UT, VT, VA, WA, WV, WI, WY`,
);
const CITIES = listOf(
  `Ashford, Bayview, Brookhaven, Cedar Falls, Clearwater, Eastport, Fairmont, Glenwood, Greenville, Harborview,
  Kingsbridge, Lakeside, Maplewood, Millbrook, Northfield, Oakridge, Pinehurst, Riverton, Springdale, Westbrook`,
);
/**
 * The street test wants a single capitalised word here.
 */
const STREET_SUFFIXES = listOf(
  "Avenue, Boulevard, Court, Drive, Lane, Place, Road, Square, Street, Terrace, Way",
);

/**
 * `random` includes both ends, so each digit lies between `first` and 9.
 */
const digitsFrom = (first: number, count: number): string => times(count, () => random(first, 9)).join("");

/**
 * The first digit is never 0, so five digits remain even where the text is read as a number.
 */
export const zipCode = (): string => digitsFrom(1, 1) + digitsFrom(0, 4);
export const state = (): string => sample(STATES) ?? "";
export const stateAbbr = (): string => sample(STATE_ABBRS) ?? "";
export const city = (): string => sample(CITIES) ?? "";
export const streetName = (): string => `${lastName()} ${sample(STREET_SUFFIXES)}`;
/**
 * The first three digits go from 1 to 9, the other seven from 0 to 9, as in 555-010-0420.
 */
export const phoneNumber = (): string => [digitsFrom(1, 3), digitsFrom(0, 3), digitsFrom(0, 4)].join("-");

type Tag = "address" | "zipCode" | "state" | "stateAbbr" | "city" | "streetName" | "phoneNumber" | "location";
type Point = Readonly<{ lat: number; lng: number }>;

/** Where people are, and how they are reached. */
const places: readonly TaggedValue<Tag, string>[] = [
  { tags: ["address", "zipCode"], value: zipCode },
  { tags: ["address", "state"], value: state },
  { tags: ["address", "stateAbbr"], value: stateAbbr },
  { tags: ["address", "city"], value: city },
  { tags: ["address", "streetName"], value: streetName },
  { tags: ["phoneNumber"], value: phoneNumber },
];

/**
 * Kept apart from `places` because its value is a point and not a text. It is a plain value, so
 * each draw gives the same point.
 */
export const locations: readonly TaggedValue<Tag, Point>[] = [
  { tags: ["location"], value: { lat: 47.6271962, lng: -122.3581682 } },
];

export default places;

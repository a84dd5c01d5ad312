/*
 * Guards and adjusts the dates of events when communities are updated. Three checks compare the
 * new dates with what is stored, namely the other end of the same range, the trade shows and the
 * time slots for private meetings, and they throw when something would fall outside. One function
 * instead rewrites the update, so that a change of time zone keeps the hours on the clock; the
 * trade show check uses the same conversion, as it has to judge the shows by where they will be
 * after the change.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { validateTradeShowRange as requireRange } from "korvessa-collections/collections/meetings/rules/trade-show-range";
import { _console } from "korvessa-utilities/common/console";
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATE_FORMAT } from "korvessa-utilities/constants/dates";
import { get } from "korvessa-vendor/lodash";

const TRADE_SHOWS =
  "This change is not allowed because you've previously created trade shows which would conflict with this new range.";
const TIME_SLOTS =
  "This change is not allowed because you've previously configured time slots which would conflict with this new range.";

/**
 * Null and other kinds of values give undefined, which the callers treat as a date that is not
 * there.
 */
const toDate = (value: unknown): Date | undefined =>
  typeof value === "string" || value instanceof Date ? new Date(value) : undefined;

/** Each start with its end. */
const RANGES = [
  ["startsAt", "endsAt"],
  ["privateMeetingsStartsAt", "privateMeetingsEndsAt"],
  ["gameSettings.startsAt", "gameSettings.endsAt"],
] as const;

/** Refuses an end before the start that is stored, and the reverse: the schema compares only what is written together. */
export function validateOrder({ $set = {}, $unset = {} }: Modifier, selector: Selector): void {
  const given: Fields = { ...$unset, ...$set };
  // A range is checked when the update sets its start or its end; removing dates alone cannot put
  // them in the wrong order.
  const changed = RANGES.filter((range) => range.some((name) => name in $set));
  if (changed.length === 0) return;
  for (const community of getCollection(COLLECTIONS_NAMES.COMMUNITIES).find(selector).fetch())
    for (const range of changed) {
      // What the update does not mention comes from the store. If an event runs from 10 to 12 June
      // and the update sets just the start to 15 June, the stored end is compared with it and the
      // update is refused. Equal dates pass.
      const [startsAt, endsAt] = range.map((name) =>
        toDate(name in given ? given[name] : get(community, name)),
      );
      const error = { name: range[1], type: "startAtAfterEndsAt", value: endsAt };
      if (startsAt && endsAt && startsAt > endsAt) throw new ValidationError([error]);
    }
}

/** The moment at which the clocks of another time zone show what those of this one show at the date. */
function atSameClock(date: Date, from: string | undefined, to: string | undefined): Date {
  if (!from || !to || from === to) return date;
  // The second conversion keeps the clock and changes the moment: 09:00 in Berlin becomes 09:00 in
  // New York, which in summer moves 07:00 UTC to 13:00 UTC.
  return datesOnDemand()(date).tz(from).tz(to, true).toDate();
}

/** An event that gets another time zone keeps its days and hours there, as its meetings do. */
export function withSameClocks(modifier: Modifier, [community, ...others]: readonly Document[]): Modifier {
  const timeZone = textOf(modifier.$set, "timeZone");
  // One update gives the same dates to whatever it matches, so it cannot carry shifted dates for
  // several events, and it is then passed on unchanged.
  if (!timeZone || !community || others.length > 0) return modifier;
  const given = Object.keys({ ...modifier.$unset, ...modifier.$set });
  const kept = RANGES.flat().flatMap((name) => {
    const date: unknown = get(community, name);
    // The added dots make whole path segments match. An update of "gameSettings" covers
    // "gameSettings.startsAt", whereas a field called "starts" would not cover "startsAt".
    const isGiven = given.some((each) => `${name}.`.startsWith(`${each}.`));
    if (isGiven || !(date instanceof Date)) return [];
    return [[name, atSameClock(date, textOf(community, "timeZone"), timeZone)]];
  });
  // The update's own values come last, so they win over the shifted ones.
  return { ...modifier, $set: { ...Object.fromEntries(kept), ...modifier.$set } };
}

/** Refuses dates of an event that leave one of its trade shows outside. */
export function validateTradeShowRange(values: Readonly<Fields>, selector: Selector): void {
  if (!values["startsAt"] && !values["endsAt"]) return;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  for (const community of getCollection(COLLECTIONS_NAMES.COMMUNITIES).find(selector).fetch()) {
    const tradeShows = { communityId: community._id, isTradeShow: true, removedAt: null };
    const timeZone = textOf(values, "timeZone") ?? community.timeZone;
    // They will follow the event to its new time zone.
    const moved = (date: Date | null | undefined) => date && atSameClock(date, community.timeZone, timeZone);
    // A date that the update leaves out is taken from the stored event. The earliest start and the
    // latest end stand for all its trade shows, so two lookups are enough.
    requireRange({
      community: {
        startsAt: toDate(values["startsAt"]) ?? community.startsAt,
        endsAt: toDate(values["endsAt"]) ?? community.endsAt,
        timeZone,
      },
      tradeShowStartsAt: moved(meetings.findOne(tradeShows, { sort: { startsAt: 1 } })?.startsAt),
      tradeShowEndsAt: moved(meetings.findOne(tradeShows, { sort: { _endsAt: -1 } })?._endsAt),
      getMessageError: () => TRADE_SHOWS,
    });
  }
}

const times = (documents: readonly Document[], field: string): number[] =>
  documents.flatMap(({ [field]: date }) => (date instanceof Date ? date.getTime() : []));

/** Refuses days for private meetings that leave time slots outside, as the settings form gives them. */
export function validatePrivateMeetingRange(
  values: Readonly<Fields> | undefined,
  { _id: communityId }: Selector,
): void {
  const [firstDay, lastDay] = ["_privateMeetingsStartsAt", "_privateMeetingsEndsAt"].map((field) =>
    textOf(values?.[field], "date"),
  );
  if (typeof communityId !== "string" || !firstDay || !lastDay) return;
  // Sets that are tied to a meeting or meant for talking at once do not limit the range.
  const free = { communityId, meetingId: null, isTalkNow: { $ne: true } };
  const sets = getCollection(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS).table.find({ selector: free });
  if (sets.length === 0) return;
  const timeZone = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.timeZone ?? "UTC";
  const moment = datesOnDemand();
  // The days are read in the event's time zone and count in full. With 1 to 3 June, a slot that
  // ends at 18:00 on 3 June fits, and one that ends at 00:30 on 4 June is refused.
  const startsAt = moment.tz(firstDay, DATE_FORMAT, timeZone).startOf("day");
  const endsAt = moment.tz(lastDay, DATE_FORMAT, timeZone).endOf("day");
  const firstSlot = moment(Math.min(...times(sets, "startsAt")));
  const lastSlot = moment(Math.max(...times(sets, "endsAt")));
  _console.log("Private Meeting Range Verification", {
    firstTimeSlot: firstSlot.format(),
    lastTimeSlot: lastSlot.format(),
    privateMeetingsStartsAt: startsAt.format(),
    privateMeetingsEndsAt: endsAt.format(),
  });
  if (firstSlot.isBefore(startsAt) || lastSlot.isAfter(endsAt)) throw new MethodError(TIME_SLOTS);
}

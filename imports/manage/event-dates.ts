import { whileLeaving } from "korvessa-collections/collections/meetings/rules/leaving";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { findNode } from "korvessa-platform/schema/clean";
import communitySchema from "korvessa-schema/models/communities/community";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get, mapValues } from "korvessa-vendor/lodash";

const DAY = "YYYY-MM-DD";
const TIMES = ["H:mm", "HH:mm", "HH:mm:ss", "HH:mm:ss.SSS"];
/** With "Z" a date names its time zone itself. */
const FORMS = [
  DAY,
  ...TIMES.flatMap((time) =>
    ["[T]", " "].flatMap((gap) => ["", "Z"].map((zone) => `${DAY}${gap}${time}${zone}`)),
  ),
];

const read = (text: string, timeZone: string): moment.Moment => {
  const date = moment.tz(text.trim(), FORMS, true, timeZone);
  if (!date.isValid()) throw new Error(`"${text}" is no date: write it as in 2027-05-04 or 2027-05-04T09:00`);
  return date;
};

/** The last moment of a day that is meant as a whole. */
const endOf = (date: moment.Moment, text: string): Date =>
  (text.trim().length > DAY.length ? date : date.endOf("day")).toDate();

type Dates = Readonly<{ startsAt: Date; endsAt: Date }>;

/** When an event begins and ends by the clocks of its place. A day without a time is meant as a whole. */
export function readEventDates(starts: string, ends: string, timeZone: string): Dates {
  if (!moment.tz.zone(timeZone))
    throw new Error(`"${timeZone}" is no time zone: write it as in Europe/Berlin or America/New_York`);
  const startsAt = read(starts, timeZone).toDate();
  const endsAt = endOf(read(ends, timeZone), ends);
  if (endsAt <= startsAt) throw new Error(`The event cannot end (${ends}) before it starts (${starts})`);
  return { startsAt, endsAt };
}

const isDate = (path: readonly string[]): boolean =>
  findNode(communitySchema.compiled.shape, path)?.kinds[0].name === "Date";

/**
 * An event's fields with their dates, wherever they stand among them. Where these name no time zone, they are meant by the
 * clocks of the event's place.
 */
export function localDates(
  given: Readonly<Fields>,
  timeZone: string,
  within: readonly string[] = [],
): Fields {
  return mapValues(given, (value, name) => {
    const path = [...within, ...name.split(".")];
    if (isFields(value)) return localDates(value, timeZone, path);
    if (typeof value !== "string" || !isDate(path)) return value;
    const date = read(value, timeZone);
    return /endsAt$/i.test(name) ? endOf(date, value) : date.toDate();
  });
}

/** What lasts for a part of the event only. */
const PARTS = [
  "gameSettings.startsAt",
  "gameSettings.endsAt",
  "privateMeetingsStartsAt",
  "privateMeetingsEndsAt",
] as const;

/** By how many days an event's beginning and its end move. */
function endsMoved(event: Community, now: Community): readonly [number, number] {
  const [first = 0, last = first] = (["startsAt", "endsAt"] as const).map((name) => {
    const [from, to] = [event, now].map((each) =>
      moment.utc(
        moment(each[name] ?? each.startsAt)
          .tz(each.timeZone ?? "UTC")
          .format(DAY),
      ),
    );
    return to?.diff(from, "days") ?? 0;
  });
  return [first, last];
}

/** By how many days an event moves as a whole, so that its first day stays the first: not at all when one of its ends stays. */
function daysMoved(event: Community, now: Community): number {
  const [first, last] = endsMoved(event, now);
  return Math.sign(first) === Math.sign(last) ? first : 0;
}

/** Private meetings that others can still be told of. */
const toCome = (communityId: string) => ({
  communityId,
  isPrivate: true,
  isTalkNow: { $ne: true },
  canceledAt: null,
  removedAt: null,
  startsAt: { $gt: new Date() },
});

/**
 * An event takes its game along when it moves, and the private meetings that are still to come, with the times to book
 * them, at the same time of day. What was given with its new days stays as it is.
 */
export function moveAlong(event: Community, now: Community, given: Readonly<Fields>): void {
  const days = daysMoved(event, now);
  const move = (date: Date): Date =>
    moment
      .tz(date, now.timeZone ?? "UTC")
      .add(days, "days")
      .toDate();
  const names = Object.keys(given);
  const moved = PARTS.flatMap((part) => {
    const date: unknown = get(now, part);
    const isGiven = names.some((name) => `${part}.`.startsWith(`${name}.`));
    if (days === 0 || isGiven || !(date instanceof Date)) return [];
    return [[part, move(date)]];
  });
  if (moved.length > 0)
    getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(now._id, { $set: Object.fromEntries(moved) });
  if (days === 0) return;
  const communityId = now._id;
  const times = getCollection(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS);
  for (const { _id, startsAt, endsAt } of times.find({ communityId, meetingId: null }).fetch())
    if (startsAt && endsAt)
      times.update({ _id, communityId }, { $set: { startsAt: move(startsAt), endsAt: move(endsAt) } });
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  // One takes the table that another one leaves, and sessions follow with their agenda.
  const leaving = meetings.find({ communityId }, { fields: { _id: 1 } }).map(({ _id }) => _id);
  whileLeaving(leaving, () => {
    for (const { _id, startsAt, duration } of meetings.find(toCome(communityId)).fetch()) {
      if (!startsAt) continue;
      const $set = { startsAt: move(startsAt), ...(duration && { duration }) };
      meetings.update({ _id, communityId }, { $set });
    }
  });
}

/** What has become of what takes place at an event that has other days or hours now. */
export function describeMove(event: Community, now: Community): readonly string[] {
  const show = (date?: moment.Moment): string => date?.format(`${DAY} HH:mm`) ?? "…";
  const [was, is] = [event, now].map((each) => ({
    event: [each.startsAt, each.endsAt].map((date) => show(each.getDateTimeInTimeZone(date))).join(" – "),
    game: [each.gameStartsAtMoment(), each.gameEndsAtMoment()].map(show).join(" – "),
  }));
  if (was?.event === is?.event) return [];
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const count = meetings.find(toCome(now._id)).count();
  const late = meetings.find({ $and: [toCome(now._id), { startsAt: { $gt: now.endsAt } }] }).count();
  const [first, last] = endsMoved(event, now);
  const hasGame = now.gameStartsAtMoment() ?? now.gameEndsAtMoment();
  return [
    ...(hasGame
      ? [`The game ${was?.game === is?.game ? "stays where it was" : "moves along"}: ${is?.game}`]
      : []),
    ...(daysMoved(event, now) === 0
      ? [
          `Sessions and private meetings keep their times: an import of the agenda brings those of sessions, "meeting-times ${now.slug}" sets those of private meetings on the new days.`,
        ]
      : [
          "Sessions keep their times: an import of the agenda brings the new ones.",
          `Private meetings move along${count > 0 ? `: ${count}, and their people are told` : ", with the times to book them"}.`,
          ...(late > 0 ? [`After its end now: ${late}. Their people have to find another time.`] : []),
          ...(first === last
            ? []
            : [
                `"meeting-times ${now.slug}" sets the times to book private meetings on each of the new days.`,
              ]),
        ]),
  ];
}

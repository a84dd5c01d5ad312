import { afterwards } from "korvessa-platform/afterwards";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import { _console } from "korvessa-utilities/common/console";
import moment, { type Moment } from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { groupBy, sortBy, uniq } from "korvessa-vendor/lodash";

type Day = Readonly<{ startsAt: Date; endsAt: Date; count: number }>;
type Days = Readonly<{ publicMeetingsDays: Day[]; privateMeetingsDays: Day[] }>;

/** Nobody opens private meetings for longer, and a wrong date must not fill the store. */
const MOST_DAYS = 366;

const DAY = "YYYY-MM-DD";

const toDay = (date: Moment, count: number): Day => ({
  startsAt: date.clone().startOf("day").toDate(),
  endsAt: date.clone().endOf("day").toDate(),
  count,
});

/** The days of a community's meetings, as a time zone cuts them: those that have public ones, and those open to private ones. */
function daysOf(communityId: string, timeZone: string): Days {
  const selector = {
    communityId,
    startsAt: { $ne: null },
    parentId: null,
    canceledAt: null,
    removedAt: null,
  };
  const fields = { startsAt: 1, isPrivate: 1, hasStartTime: 1 } as const;
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).table.find({
    selector,
    fields,
    sort: { startsAt: 1 },
  });
  const own = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.timeZone ?? timeZone;
  // What has no hour is on the event's day everywhere.
  const toLocal = (date: Date, hasHour: boolean): Moment =>
    hasHour ? moment(date).tz(timeZone) : moment(date).tz(own).tz(timeZone, true);
  const dates = meetings.flatMap(({ startsAt, isPrivate, hasStartTime }) =>
    startsAt instanceof Date
      ? [{ date: toLocal(startsAt, hasStartTime !== false), isPrivate: Boolean(isPrivate) }]
      : [],
  );
  const byDay = groupBy(
    sortBy(dates, ({ date }) => date.valueOf()),
    ({ date }) => date.format(DAY),
  );
  const count = (day: readonly (typeof dates)[number][] = [], isPrivate: boolean): number =>
    day.filter((meeting) => meeting.isPrivate === isPrivate).length;

  const publicMeetingsDays = Object.values(byDay).flatMap((day) => {
    const [first] = day.filter(({ isPrivate }) => !isPrivate);
    return first ? [toDay(first.date, count(day, false))] : [];
  });
  const privateMeetingsDays = openDays(communityId, timeZone).map((date) =>
    toDay(date, count(byDay[date.format(DAY)], true)),
  );
  return { publicMeetingsDays, privateMeetingsDays };
}

/** The time for private meetings, else that of the event. */
function openDays(communityId: string, timeZone: string): Moment[] {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const startsAt = community?.privateMeetingsStartsAt ?? community?.startsAt;
  const endsAt = community?.privateMeetingsEndsAt ?? community?.endsAt;
  if (!startsAt || !endsAt) return [];
  const first = moment(startsAt).tz(timeZone).startOf("day");
  const count = moment(endsAt).tz(timeZone).endOf("day").diff(first, "days") + 1;
  return Array.from({ length: Math.min(Math.max(count, 0), MOST_DAYS) }, (_, index) =>
    first.clone().add(index, "days"),
  );
}

/** Brings the calendars of communities up to date, in every time zone in which somebody has asked for one. */
export function updateCalendars(communitiesIds: readonly string[], timeZone?: string): void {
  if (!isServer) return;
  for (const communityId of communitiesIds)
    atomic(
      () => {
        const calendars = getCollection(COLLECTIONS_NAMES.MEETINGS_CALENDARS);
        const known = calendars.find({ communityId }).map((calendar) => calendar.timeZone);
        const own = timeZone ?? getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.timeZone;
        for (const zone of uniq([...known, ...(own ? [own] : [])])) {
          const key = { communityId, timeZone: zone };
          calendars.upsert(key, { $set: daysOf(communityId, zone), $setOnInsert: key });
        }
      },
      { mayRepeat: true },
    );
}

/** Communities whose meetings have changed since their calendars were made. */
const outdated = new Set<string>();

/** Does so once after the running operation, however many meetings it changes. */
export function scheduleCalendarsUpdate(communityId: string): void {
  if (!isServer) return;
  if (outdated.size === 0)
    afterwards(() => {
      const communitiesIds = [...outdated];
      outdated.clear();
      try {
        updateCalendars(communitiesIds);
      } catch (error) {
        _console.error("The calendars of meetings could not be updated", { communitiesIds, error });
      }
    });
  outdated.add(communityId);
}

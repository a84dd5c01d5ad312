import type { ListedMeeting } from "korvessa-ui/components/meetings/table/group";
import type { Community } from "korvessa-ui/contexts/community";
import type { Moment } from "korvessa-utilities/common/dates";
import { SORT_ORDER, type SortOrder } from "korvessa-utilities/constants/sfs";
import { orderBy, sortBy } from "korvessa-vendor/lodash";

/** The meetings that begin at one time. Bands are named by the ISO text of their moment, by which the list finds them. */
type Band = Readonly<{ name: string; time: Moment | undefined; meetings: ListedMeeting[] }>;

/**
 * A day with its bands. It is named by its first moment as far as that is loaded; the key stays when earlier ones come,
 * so that what is on the page stays there.
 */
export type Day = Readonly<{ name: string; key: string; date: Moment | undefined; bands: Band[] }>;

const WITHOUT_DATE = "no-date";

type Tracked = Readonly<{ tracks?: readonly Readonly<{ position?: number | undefined }>[] | undefined }>;

/** By the first of their tracks. Those without one come last. */
export const inOrderOfTracks = <Meeting extends Tracked>(meetings: readonly Meeting[]): Meeting[] =>
  sortBy(meetings, ({ tracks = [] }) => Math.min(...tracks.map(({ position = Infinity }) => position)));

type Clock = Pick<Community, "getDateTimeInTimeZone" | "getDayInTimeZone">;

const isWithoutHour = ({ startsAt, hasStartDate, hasStartTime }: ListedMeeting): boolean =>
  Boolean(startsAt) && hasStartDate !== false && hasStartTime === false;

/**
 * What has no hour is ordered by the midnight at the event. On the attendee's clocks that may lie within another day
 * than the one on which it stands.
 */
function inOrderOfDays(
  meetings: readonly ListedMeeting[],
  clock: Clock,
  order: SortOrder,
): readonly ListedMeeting[] {
  if (!meetings.some(isWithoutHour)) return meetings;
  const isDescending = order === SORT_ORDER.DESCENDING;
  const placeOf = (meeting: ListedMeeting): number =>
    Number(isWithoutHour(meeting) ? clock.getDayInTimeZone(meeting.startsAt) : (meeting.startsAt ?? 0));
  return orderBy(meetings, placeOf, isDescending ? "desc" : "asc");
}

/** Neighbours of the same day and time stand together, so that the agenda keeps its order. */
export function bandsOf(
  meetings: readonly ListedMeeting[],
  clock: Clock,
  order: SortOrder = SORT_ORDER.ASCENDING,
): readonly Day[] {
  const days: Day[] = [];
  for (const meeting of inOrderOfDays(meetings, clock, order)) {
    const { startsAt, hasStartDate = true, hasStartTime = true } = meeting;
    const toLocal = (date: Date): Moment =>
      hasStartTime ? clock.getDateTimeInTimeZone(date) : clock.getDayInTimeZone(date);
    const local = startsAt && hasStartDate ? toLocal(startsAt) : undefined;
    const name = local?.toISOString() ?? WITHOUT_DATE;
    const key = local?.format("YYYY-MM-DD") ?? WITHOUT_DATE;
    const time = hasStartTime ? local : undefined;
    let day = days.at(-1);
    if (day?.key !== key) {
      day = { name, key, date: local, bands: [] };
      days.push(day);
    }
    const band = day.bands.at(-1);
    if (band?.name === name && Boolean(band.time) === Boolean(time)) band.meetings.push(meeting);
    else day.bands.push({ name, time, meetings: [meeting] });
  }
  return days;
}

import moment, { transformMomentToDate } from "korvessa-utilities/common/dates";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { CALENDAR_VIEWS_CONFIGS, CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";
import { TimeGrid } from "korvessa-vendor/react-big-calendar";
import { useState } from "korvessa-vendor/react";
import type { ElementType } from "korvessa-vendor/react";

/** A day on which something takes place, by the event's clocks. */
type Day = Readonly<{ startsAt?: MomentInput }>;

/** What the library gives each of its views, as far as this module knows it. */
type Given = Readonly<{
  localizer: Readonly<Record<"startOf" | "endOf", (date: Date, unit: "day") => Date>>;
  [name: string]: unknown;
}>;

type Days = Readonly<{
  publicMeetingsDays?: readonly Day[] | undefined;
  calendar?:
    | Readonly<{
        publicMeetingsDays?: readonly Day[] | undefined;
        publicMeetingsDaysInTimeZone?: readonly Day[] | undefined;
        privateMeetingsDaysInTimeZone?: readonly Day[] | undefined;
      }>
    | null
    | undefined;
}>;

/** The library's types do not know what its calendar gives the grid besides. */
const Grid: ElementType = TimeGrid;

/** A time grid with a column for each of the days. */
export function ActiveDaysWeek({
  daysInTimezone = [],
  ...props
}: Given & Readonly<{ daysInTimezone?: readonly Day[] | undefined }>) {
  const { localizer } = props;
  const [today] = useState(() => new Date());
  return (
    <Grid
      enableAutoScroll
      scrollToTime={localizer.startOf(today, "day")}
      min={localizer.startOf(today, "day")}
      max={localizer.endOf(today, "day")}
      {...props}
      eventOffset={15}
      range={daysInTimezone.map(({ startsAt }) => transformMomentToDate(moment(startsAt).startOf("day")))}
    />
  );
}

/** What the library asks of a view: this one stays where it is. */
const ofActiveDays = {
  navigate: (date: Date): Date => date,
  title: (): string => CALENDAR_VIEWS_CONFIGS[CALENDAR_VIEWS_TYPES.ACTIVE_DAYS],
};

/** The days with public meetings. */
export const ActivePublicMeetingsDaysWeek = Object.assign(
  ({ publicMeetingsDays, calendar, ...props }: Given & Days) => (
    <ActiveDaysWeek
      {...props}
      localizer={props.localizer}
      daysInTimezone={
        publicMeetingsDays ?? calendar?.publicMeetingsDaysInTimeZone ?? calendar?.publicMeetingsDays
      }
    />
  ),
  ofActiveDays,
);

/** The days on which members can meet in private. */
export const ActivePrivateMeetingsDaysWeek = Object.assign(
  ({ publicMeetingsDays: _publicMeetingsDays, calendar, ...props }: Given & Days) => (
    <ActiveDaysWeek
      {...props}
      localizer={props.localizer}
      daysInTimezone={calendar?.privateMeetingsDaysInTimeZone}
    />
  ),
  ofActiveDays,
);

/** The days that the page names. */
export const ActiveMeetingsDaysWeek = Object.assign(
  ({ meetingsDays, ...props }: Given & Readonly<{ meetingsDays?: readonly Day[] | undefined }>) => (
    <ActiveDaysWeek {...props} localizer={props.localizer} daysInTimezone={meetingsDays} />
  ),
  ofActiveDays,
);

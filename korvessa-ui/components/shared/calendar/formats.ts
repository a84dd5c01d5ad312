import type { Community } from "korvessa-ui/contexts/community";
import moment from "korvessa-utilities/common/dates";
import { LONG, SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import { CALENDAR_VIEWS_CONFIGS, CALENDAR_VIEWS_TYPES } from "korvessa-utilities/constants/agenda";

type Range = Readonly<{ start: Date; end: Date }>;

/** Names the view that the library does not know. */
export const CALENDAR_MESSAGES = {
  [CALENDAR_VIEWS_TYPES.ACTIVE_DAYS]: CALENDAR_VIEWS_CONFIGS[CALENDAR_VIEWS_TYPES.ACTIVE_DAYS],
};

/** How the calendar writes days and times: as the community does. */
export function formatsOf({
  timeFormat,
  isUSDateFormat = true,
}: Partial<Pick<Community, "timeFormat" | "isUSDateFormat">> = {}) {
  // The calendar shows one time zone, and its dates do not know which.
  const time = (timeFormat ?? TimeFormat.AMPM).replace(/ z+$/, "");
  const write = (date: Date): string => moment(date).format(time);
  const writeRange = ({ start, end }: Range): string => `${write(start)} - ${write(end)}`;
  const order = isUSDateFormat ? "usFormat" : "format";
  const day = SHORT_WEEKDAY[order];
  return {
    dayFormat: day,
    dayHeaderFormat: day,
    dayRangeHeaderFormat: ({ start, end }: Range): string =>
      [start, end].map((date) => moment(date).format(LONG[order])).join(" – "),
    timeGutterFormat: time,
    eventTimeRangeFormat: writeRange,
    selectRangeFormat: writeRange,
    eventTimeRangeStartFormat: ({ start }: Range): string => `${write(start)} – `,
    eventTimeRangeEndFormat: ({ end }: Range): string => ` – ${write(end)}`,
  };
}

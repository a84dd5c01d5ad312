import { CALENDAR_MESSAGES } from "korvessa-ui/components/shared/calendar/formats";
import moment from "korvessa-utilities/common/dates";
import { momentLocalizer } from "korvessa-vendor/react-big-calendar";

/** How the calendar counts with dates. */
export const localizer = momentLocalizer(moment);
localizer.messages = { ...localizer.messages, ...CALENDAR_MESSAGES };

const { inRange } = localizer;

/** What ends at midnight is over when the next day begins, so it has no place there. */
localizer.inRange = (date, start, end, unit) => {
  const isOver = unit === "day" && end > start && moment(end).isSame(moment(end).startOf("day"));
  return inRange(date, start, isOver ? new Date(end.getTime() - 1) : end, unit);
};

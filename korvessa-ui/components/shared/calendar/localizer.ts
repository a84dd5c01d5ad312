import { CALENDAR_MESSAGES } from "korvessa-ui/components/shared/calendar/formats";
import moment from "korvessa-utilities/common/dates";
import { momentLocalizer } from "korvessa-vendor/react-big-calendar";

/** How a calendar counts with dates that shows its days from one of their minutes on. */
export function localizerFrom(firstMinute = 0): ReturnType<typeof momentLocalizer> {
  const localizer = momentLocalizer(moment);
  localizer.messages = { ...localizer.messages, ...CALENDAR_MESSAGES };
  const { inRange } = localizer;
  // What has ended by then, as at midnight, is over when the next day begins, so it has no place there.
  localizer.inRange = (date, start, end, unit) => {
    const day = moment(date).startOf("day");
    const isOver = unit === "day" && day.isAfter(start) && !day.minute(firstMinute).isBefore(end);
    return !isOver && inRange(date, start, end, unit);
  };
  return localizer;
}

import type { FormatDate } from "korvessa-ui/i18n/date-formatter";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";

const DAY = { usFormat: "dddd, MMMM D, YYYY", format: "dddd, D MMMM, YYYY" };

/** Writes a day and its time in full, as the community does: "Wednesday, May 12, 2027 9:00 AM". */
export function useFullDateFormatter(): (date: Parameters<FormatDate>[0]) => string {
  const format = useDateTimeFormatter({ defaultDateFormat: DAY });
  return (date) => `${format(date, { showDate: true })} ${format(date, { showTime: true })}`;
}

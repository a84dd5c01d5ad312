/*
 * Draws a date in two parts: the short weekday by the moment's own format, then, smaller, the day
 * and month by the formatter hook. The separator is empty unless given, and other attributes land
 * on the outer span.
 */
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { SHORT } from "korvessa-utilities/common/date-time/date-format";
import type { Moment } from "korvessa-utilities/common/dates";
import type { HTMLAttributes } from "korvessa-vendor/react";

type Props = HTMLAttributes<HTMLSpanElement> & Readonly<{ date: Moment; separator?: string }>;

/** "Tue" and "Mar 7", or "7 Mar" where people write it so. */
export function FormattedMeetingDay({ date, separator = "", ...rest }: Props) {
  const format = useDateTimeFormatter({ defaultDateFormat: SHORT });
  return (
    <span {...rest}>
      {date.format("ddd")}
      {separator}
      <small data-cy="small-day-and-month-text">{format(date, { showDate: true })}</small>
    </span>
  );
}

import moment from "korvessa-utilities/common/dates";
import type { Moment, MomentInput } from "korvessa-utilities/common/dates";
import { LONG } from "korvessa-utilities/common/date-time/date-format";
import type { DatePattern } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";

export type FormatterOptions = Readonly<{
  /** Writes the month before the day. */
  isUSDateFormat?: boolean | undefined;
  defaultTimeFormat?: string | undefined;
  defaultDateFormat?: DatePattern | undefined;
  hideMinutes?: boolean | undefined;
  /** Without one, dates are written in the zone of the page. */
  timeZone?: string | undefined;
}>;

type FormatOptions = Readonly<{
  dateFormat?: Partial<DatePattern>;
  timeFormat?: string;
  showDate?: boolean;
  showTime?: boolean;
  /** Off, the time is that of the page's zone, and no zone is named. */
  showTimeZone?: boolean;
  isTimeFirst?: boolean;
}>;

export type FormatDate = (date: MomentInput, options?: FormatOptions) => string;

/**
 * The pattern of a time. It names the time zone where the reader's own clock shows another hour; some zones have a number
 * in the place of letters.
 */
export function withForeignZone(timeFormat: string, date: Moment): string {
  if (/z/i.test(timeFormat) || date.utcOffset() === -date.toDate().getTimezoneOffset()) return timeFormat;
  return `${timeFormat} ${/^[+-]/.test(date.zoneAbbr()) ? "[GMT]z" : "z"}`;
}

/** Makes the function that writes dates as a community does. */
export const createDateTimeFormatter =
  ({
    isUSDateFormat = true,
    defaultTimeFormat = TimeFormat.AMPM,
    hideMinutes = false,
    defaultDateFormat = LONG,
    timeZone,
  }: FormatterOptions = {}): FormatDate =>
  (
    date,
    {
      dateFormat = defaultDateFormat,
      timeFormat = defaultTimeFormat,
      showDate = false,
      showTime = false,
      showTimeZone = true,
      isTimeFirst = true,
    } = {},
  ) => {
    if (!showDate && !showTime) throw new Error("You have to show at least date or time!");
    if (showDate && !(dateFormat?.usFormat && dateFormat.format)) throw new Error("Wrong date format");

    const parts: (string | undefined)[] = [];
    if (showTime) {
      const time = hideMinutes ? timeFormat.replace(":mm", "") : timeFormat;
      parts.push(showTimeZone ? time : time.replace(/z/gi, ""));
    }
    if (showDate) parts.push(isUSDateFormat ? dateFormat.usFormat : dateFormat.format);
    const pattern = (isTimeFirst ? parts : parts.toReversed()).join(" - ");
    const shown = moment(date);
    return (timeZone && showTimeZone ? shown.tz(timeZone) : shown).format(pattern);
  };

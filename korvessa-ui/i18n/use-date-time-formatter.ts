import { DateTimeLocaleProviderContext } from "korvessa-ui/contexts/date-time-locale";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { createDateTimeFormatter, withForeignZone } from "korvessa-ui/i18n/date-formatter";
import type { FormatDate, FormatterOptions } from "korvessa-ui/i18n/date-formatter";
import type { DatePattern } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat, TimeFormatWithZone } from "korvessa-utilities/common/date-time/time-format";
import moment from "korvessa-utilities/common/dates";
import { useContext } from "korvessa-vendor/react";

const HOURS_12: readonly string[] = [TimeFormat.AMPM, TimeFormatWithZone.AMPM];

type Options = FormatterOptions &
  Readonly<{
    /** Time patterns for communities that count twelve hours, and for all others. */
    customTimeFormat?: DatePattern;
  }>;

/**
 * The function that writes dates as the current community does. Instants that bring no time zone of their own are shown
 * as the event's clocks show them. Whoever reads them elsewhere is told whose clocks these are, unless the caller has
 * chosen how the time is written.
 */
export function useDateTimeFormatter({ customTimeFormat, ...options }: Options = {}): FormatDate {
  const locale = useContext(DateTimeLocaleProviderContext);
  const community = useCommunity();
  const timeFormat = locale?.timeFormat || TimeFormat.AMPM;
  const custom = HOURS_12.includes(timeFormat) ? customTimeFormat?.usFormat : customTimeFormat?.format;
  const format = createDateTimeFormatter({
    isUSDateFormat: locale?.isUSDateFormat ?? true,
    defaultTimeFormat: custom ?? timeFormat,
    ...options,
  });
  if (!community || options.timeZone) return format;
  return (date, shown) => {
    const at = moment.isMoment(date) ? date : community.getDateTimeInTimeZone(date);
    const isPlain = !custom && shown?.showTimeZone !== false;
    return format(at, isPlain ? { timeFormat: withForeignZone(timeFormat, at), ...shown } : shown);
  };
}

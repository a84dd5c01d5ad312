import { DateTimeLocaleProviderContext } from "korvessa-ui/contexts/date-time-locale";
import { createDateTimeFormatter } from "korvessa-ui/i18n/date-formatter";
import type { FormatDate, FormatterOptions } from "korvessa-ui/i18n/date-formatter";
import type { DatePattern } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat, TimeFormatWithZone } from "korvessa-utilities/common/date-time/time-format";
import { useContext } from "korvessa-vendor/react";

const HOURS_12: readonly string[] = [TimeFormat.AMPM, TimeFormatWithZone.AMPM];

type Options = FormatterOptions &
  Readonly<{
    /** Time patterns for communities that count twelve hours, and for all others. */
    customTimeFormat?: DatePattern;
  }>;

/** The function that writes dates as the current community does. */
export function useDateTimeFormatter({ customTimeFormat, ...options }: Options = {}): FormatDate {
  const locale = useContext(DateTimeLocaleProviderContext);
  const timeFormat = locale?.timeFormat || TimeFormat.AMPM;
  const custom = HOURS_12.includes(timeFormat) ? customTimeFormat?.usFormat : customTimeFormat?.format;
  return createDateTimeFormatter({
    isUSDateFormat: locale?.isUSDateFormat ?? true,
    defaultTimeFormat: custom ?? timeFormat,
    ...options,
  });
}

/*
 * Compares the times of a trade show with the whole days of the event and refuses what lies
 * outside, with dates written in the community's own formats. The limits and the message use the
 * same time zone, so the dates shown agree with the decision.
 */
import { refuse } from "korvessa-collections/collections/meetings/rules/meeting-change";
import type { Community } from "korvessa-schema/models/communities/community";
import { STANDARD } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import moment from "korvessa-utilities/common/dates";

type Dated = Readonly<
  Partial<Pick<Community, "startsAt" | "endsAt" | "timeZone" | "isUSDateFormat" | "timeFormat">>
>;

type FormattedDates = Readonly<
  Record<
    | "formattedEventStartsAt"
    | "formattedEventEndsAt"
    | "formattedTradeShowStartsAt"
    | "formattedTradeShowEndsAt",
    string
  >
>;

type Range = Readonly<{
  community?: Dated | undefined;
  tradeShowStartsAt?: Date | null | undefined;
  tradeShowEndsAt?: Date | null | undefined;
  /**
   * Called only on refusal. A date that is missing arrives as Unknown.
   */
  getMessageError(dates: FormattedDates): string;
}>;

/** Throws when trade shows begin before the event's first day, or end after its last one. */
export function validateTradeShowRange({
  community = {},
  tradeShowStartsAt,
  tradeShowEndsAt,
  getMessageError,
}: Range): void {
  const { startsAt, endsAt, timeZone, isUSDateFormat, timeFormat } = community;
  // Makes a new moment on each call, which matters because startOf and endOf change the one they
  // are called on.
  const local = (date: Date | string) => (timeZone ? moment(date).tz(timeZone) : moment(date));
  const isTooEarly =
    startsAt && tradeShowStartsAt && local(tradeShowStartsAt).isBefore(local(startsAt).startOf("day"));
  // An event that ends at 10:00 still admits shows until the end of that day in its zone. Without
  // a zone the day is that of moment's default.
  const isTooLate = endsAt && tradeShowEndsAt && local(tradeShowEndsAt).isAfter(local(endsAt).endOf("day"));
  if (!isTooEarly && !isTooLate) return;

  // Only an explicit false puts the day first; a community without the setting gets the US order.
  const dateFormat = isUSDateFormat === false ? STANDARD.format : STANDARD.usFormat;
  const dateTimeFormat = `${dateFormat} ${timeFormat ?? TimeFormat.AMPM}`;
  const format = (date: Date | string | null | undefined, pattern: string): string =>
    date ? local(date).format(pattern) : "Unknown";
  refuse(
    getMessageError({
      formattedEventStartsAt: format(startsAt, dateFormat),
      formattedEventEndsAt: format(endsAt, dateFormat),
      formattedTradeShowStartsAt: format(tradeShowStartsAt, dateTimeFormat),
      formattedTradeShowEndsAt: format(tradeShowEndsAt, dateTimeFormat),
    }),
  );
}

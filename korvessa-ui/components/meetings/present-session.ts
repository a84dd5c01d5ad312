import type { Moment } from "korvessa-utilities/common/dates";
import moment from "korvessa-utilities/common/dates";

/** In minutes: an exhibition that is open for so long is no reason to stay with the morning. */
const ALL_DAY = 6 * 60;

/** In hours: beside a workshop or registration that began longer ago, dozens of other sessions have begun and ended. */
const RECENT = 2;

/**
 * Where an agenda opens while its event is going on: with the first session that has not ended, does not last all day, and
 * has not begun long ago. In a member's own agenda it may have.
 */
export function presentSession(isOwn = false, now?: Date) {
  // Whoever comes within the same minute asks the server the same.
  const minute = moment(now).startOf("minute");
  const recent = { field: "startsAt", gt: minute.clone().subtract(RECENT, "hours").toDate() };
  return {
    value: minute.toDate(),
    condition: "gt",
    field: "_endsAt",
    within: [{ field: "duration", lt: ALL_DAY }, ...(isOwn ? [] : [recent])],
  } as const;
}

type Jump = (target: ReturnType<typeof presentSession>) => void;
type Days = Readonly<{ publicMeetingsDaysInTimeZone?: readonly Readonly<{ startsAt?: Moment }>[] }>;

/** Moves an agenda there, unless its event is still to come: then it begins at its beginning. */
export function jumpToPresent(
  calendar: Days | null | undefined,
  onQuickSkip: Jump | undefined,
  isOwn?: boolean,
): void {
  const first = calendar?.publicMeetingsDaysInTimeZone?.[0]?.startsAt;
  if (first?.isBefore()) onQuickSkip?.(presentSession(isOwn));
}

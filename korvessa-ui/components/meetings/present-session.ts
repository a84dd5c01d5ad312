import type { Moment } from "korvessa-utilities/common/dates";
import moment from "korvessa-utilities/common/dates";

/** In minutes: an exhibition that is open for so long is no reason to stay with the morning. */
const ALL_DAY = 6 * 60;

/** Beside a workshop or registration of so many minutes, dozens of other sessions begin and end. */
const LONG = 3 * 60;

/**
 * Where an agenda opens while its event is going on: with the first session that has not ended. In a member's own agenda
 * that may be a long one.
 */
export const presentSession = (isOwn = false, now?: Date) =>
  ({
    // Whoever comes within the same minute asks the server the same.
    value: moment(now).startOf("minute").toDate(),
    condition: "gt",
    field: "_endsAt",
    within: { field: "duration", lt: isOwn ? ALL_DAY : LONG },
  }) as const;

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

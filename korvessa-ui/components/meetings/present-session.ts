import type { Moment } from "korvessa-utilities/common/dates";
import moment from "korvessa-utilities/common/dates";

/** Where an agenda opens while its event is going on: with the first session that is still on, or comes next. */
export const presentSession = (now?: Date) =>
  // Whoever comes within the same minute asks the server the same.
  ({ value: moment(now).startOf("minute").toDate(), condition: "gt", field: "_endsAt" }) as const;

type Jump = (target: ReturnType<typeof presentSession>) => void;
type Days = Readonly<{ publicMeetingsDaysInTimeZone?: readonly Readonly<{ startsAt?: Moment }>[] }>;

/** Moves an agenda there, unless its event is still to come: then it begins at its beginning. */
export function jumpToPresent(calendar: Days | null | undefined, onQuickSkip: Jump | undefined): void {
  const first = calendar?.publicMeetingsDaysInTimeZone?.[0]?.startsAt;
  if (first?.isBefore()) onQuickSkip?.(presentSession());
}

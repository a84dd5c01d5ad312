import type { Community } from "korvessa-ui/contexts/community";
import type { Moment } from "korvessa-utilities/common/dates";

type Clock = Pick<Community, "getDateTimeInTimeZone">;
type Jump = (target: Readonly<{ value: Date; condition: "gte"; field: "startsAt" }>) => void;

/**
 * Where an agenda opens while its event is going on: with what begins in the present hour. What has begun earlier and
 * may go on all day stands above.
 */
export const presentHour = (community: Clock, now?: Date) =>
  ({
    value: community.getDateTimeInTimeZone(now).startOf("hour").toDate(),
    condition: "gte",
    field: "startsAt",
  }) as const;

type Days = Readonly<{ publicMeetingsDaysInTimeZone?: readonly Readonly<{ startsAt?: Moment }>[] }>;

/** Moves an agenda there, unless its event is still to come: then it begins at its beginning. */
export function jumpToPresent(
  community: Clock,
  calendar: Days | null | undefined,
  onQuickSkip: Jump | undefined,
): void {
  const first = calendar?.publicMeetingsDaysInTimeZone?.[0]?.startsAt;
  if (first?.isBefore()) onQuickSkip?.(presentHour(community));
}

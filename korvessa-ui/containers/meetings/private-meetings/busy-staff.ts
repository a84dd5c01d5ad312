import Meeting from "korvessa-collections/models/meetings/meeting";
import { randomId } from "korvessa-platform/random";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { adds } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { useEffect, useState } from "korvessa-vendor/react";

export type Booth = Readonly<{
  organizationProfile?:
    | Readonly<{
        organizationId?: string | undefined;
        communityId?: string | undefined;
        getFullName(): string | undefined;
      }>
    | undefined;
}>;

const dateOf = (value: unknown): Date => (value instanceof Date ? value : new Date(String(value)));

/** A time at which nobody is free, as the calendar shows meetings. */
const toMeeting = (period: unknown, shown: Readonly<{ communityId?: string; name: string }>): Meeting =>
  new Meeting({
    ...shown,
    _id: randomId(),
    // Without them it has no hour, and stands in no calendar.
    hasStartDate: true,
    hasStartTime: true,
    startsAt: dateOf(memberOf(memberOf(period, "_id"), "startsAt")),
    _endsAt: dateOf(memberOf(memberOf(period, "_id"), "_endsAt")),
  });

/** What was last answered, and for which booth. */
type Known = Readonly<{ organizationId?: string; events: readonly Meeting[] }>;

const NONE: readonly Meeting[] = [];

/** Adds when all who work at a booth are busy. What is known stays when it cannot be asked for again. */
export const withBusyStaff = adds("withBusyStaff", ({ organizationProfile }: Booth) => {
  const { call } = useMethod("organizations/talkNow#allStaffBusyPeriods");
  const [known, setKnown] = useState<Known>({ events: NONE });
  const { organizationId, communityId } = organizationProfile ?? {};
  const name = `All ${organizationProfile?.getFullName() ?? ""} booth staff are busy`;
  useEffect(() => {
    if (!organizationId) return undefined;
    let isWanted = true;
    call({ organizationId }).then(
      (periods) => {
        if (isWanted && Array.isArray(periods) && periods.length > 0)
          setKnown({
            organizationId,
            events: periods.map((period) => toMeeting(period, { communityId, name })),
          });
      },
      (error: unknown) => _console.error("The busy times of a booth are not known:", error),
    );
    return () => {
      isWanted = false;
    };
  }, [call, organizationId, communityId, name]);
  return { allStaffBusyEvents: known.organizationId === organizationId ? known.events : NONE };
});

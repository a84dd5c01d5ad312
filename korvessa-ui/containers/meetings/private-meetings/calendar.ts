/*
 * Feeds the calendar through a chain of composers. The community and the current person come
 * first, then the meetings, the busy events of the staff, and the first and last hour to show,
 * worked out from the time slot sets. The last step takes allTimeSlotSets and organizationProfile
 * away, so it has to stay behind the steps that read them.
 */
import { PrivateMeetingCalendar } from "korvessa-ui/components/meetings/private-meetings/calendar";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import { meetingsByHasMembership } from "korvessa-ui/containers/helpers/meetings/by-has-membership";
import { type Booth, withBusyStaff } from "korvessa-ui/containers/meetings/private-meetings/busy-staff";
import { getMinAndMaxTimes } from "korvessa-ui/containers/meetings/private-meetings/visible-hours";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { branch } from "korvessa-vendor/composers";

export { getMinAndMaxTimes };

type Meetings = Readonly<{
  meetings?: readonly RecordIn<"meetings">[];
  recipientMeetings?: readonly RecordIn<"meetings">[];
}>;

type Invited = Booth & Meetings & Readonly<{ recipientsIds?: readonly string[] | undefined }>;

/** At a booth the parent says which meetings are shown. */
function withMeetings(): Composer<Meetings, Invited>;
/**
 * With an organizationProfile the lookup is skipped, and meetings stays as the parent passed it,
 * even when it is empty.
 */
function withMeetings() {
  return branch(
    ({ organizationProfile }: Invited) => !organizationProfile,
    meetingsByHasMembership({ excludeDeclined: true }),
  );
}

const withVisibleHours = adds(
  "withVisibleHours",
  ({ allTimeSlotSets = [] }: Readonly<{ allTimeSlotSets?: Parameters<typeof getMinAndMaxTimes>[0] }>) => {
    // One set from 09:30 to 17:45 with slots of 30 minutes gives 09:00 and 17:30: the hour of the
    // start, and the hour of the end plus one slot. No sets at all give midnight twice.
    const [minTime, maxTime] = getMinAndMaxTimes(allTimeSlotSets);
    return { minTime, maxTime };
  },
);

/** Brings a calendar in which somebody looks for a time when they and those whom they invite are free. */
export const calendarData = compose(
  communityAware(),
  currentPersonAware(),
  withMeetings(),
  withBusyStaff,
  withVisibleHours,
  withoutProps("allTimeSlotSets", "organizationProfile"),
);

export const Calendar = calendarData(PrivateMeetingCalendar);

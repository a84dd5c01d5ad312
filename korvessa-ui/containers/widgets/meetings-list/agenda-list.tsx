import { jumpToPresent } from "korvessa-ui/components/meetings/present-session";
import { hasKeptPlace } from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import MeetingsList from "korvessa-ui/components/widgets/meetings-list/meetings-list";
import { isEqual, omit } from "korvessa-vendor/lodash";
import { memo, useEffect, useRef } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = ComponentProps<typeof MeetingsList>;

/** Meetings are compared apart from the rest: their list is a new one when something in it has changed. */
const isSame = (previous: Props, next: Props): boolean =>
  previous.meetings === next.meetings && isEqual(omit(previous, "meetings"), omit(next, "meetings"));

/** The agenda. If its calendar comes later than the list, it moves to the present hour then, unless somebody has moved it. */
export const AgendaList = memo(function AgendaList(props: Props) {
  const { calendar, community, skip, onQuickSkip } = props;
  const calendarRef = useRef(Boolean(calendar));
  useEffect(() => {
    if (calendarRef.current || !calendar) return;
    calendarRef.current = true;
    const end = calendar.publicMeetingsEndsAtInTimeZone;
    if (!skip && !hasKeptPlace() && end && community.getDateTimeInTimeZone().isBefore(end, "hour"))
      jumpToPresent(calendar, onQuickSkip);
  }, [calendar, community, skip, onQuickSkip]);
  return <MeetingsList {...props} />;
}, isSame);

import { DaySwitcher } from "korvessa-ui/components/meetings/controls/day-switcher";
import { jumpToPresent } from "korvessa-ui/components/meetings/present-session";
import { MeetingsTable } from "korvessa-ui/components/meetings/table/table";
import { firstDay } from "korvessa-ui/components/paginable/agenda";
import { ListWrapper } from "korvessa-ui/components/shared/lists/wrapper";
import HourSkipper from "korvessa-ui/components/shared/quick-skipper/hours/quick-skipper";
import { hasKeptPlace } from "korvessa-ui/components/shared/tables/url-encodable/helpers";
import type { AgendaProps } from "korvessa-ui/components/widgets/meetings-list/agenda-props";
import { AgendaView } from "korvessa-ui/components/widgets/meetings-list/agenda-view";
import type { StoreState } from "korvessa-ui/store-state";
import type { Moment } from "korvessa-utilities/common/dates";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

const selectHash = ({ routing }: StoreState) => routing.locationBeforeTransitions?.hash ?? "";

/** The bar of hours begins at eight, or with the day's earliest meeting before that. */
const USUAL_START = 8;

/** Opens the agenda at the present hour, once, unless the address says where its reader was. */
function useJumpToPresent({ community, calendar, isAtPresent, onQuickSkip }: AgendaProps): void {
  const hash = useSelector(selectHash);
  const doneRef = useRef(false);
  useEffect(() => {
    if (doneRef.current || hash.includes("skip=")) return;
    doneRef.current = true;
    // The first page is left out of an address, the place in it is not.
    if (isAtPresent || hasKeptPlace()) return;
    const end = community.endsAt && community.getDateTimeInTimeZone(community.endsAt);
    if (end && community.getDateTimeInTimeZone().isBefore(end, "day")) jumpToPresent(calendar, onQuickSkip);
  }, [hash, community, calendar, isAtPresent, onQuickSkip]);
}

/** At which hour the bar begins. A jump leaves out the meetings before it, yet their hours stay to go back to. */
function useFirstHour(day: Moment | undefined, { meetings }: Pick<AgendaProps, "meetings">): number {
  const [known, setKnown] = useState<Readonly<Record<string, number>>>({});
  const key = day?.format("YYYY-MM-DD") ?? "";
  const before = known[key] ?? USUAL_START;
  const hours = meetings.flatMap(({ startsAtInTimeZone: startsAt }) =>
    day && startsAt?.isSame(day, "day") ? startsAt.hour() : [],
  );
  const first = Math.min(before, ...hours);
  if (first < before) setKnown({ ...known, [key]: first });
  return first;
}

/** The agenda as cards under their days and times. */
export function AgendaTileView(props: AgendaProps) {
  useJumpToPresent(props);
  const { calendar, meetings, onQuickSkip, setAgendaView, PaginableManager, agendaView } = props;
  const activeIndex = props.dayBandActiveIndex ?? firstDay(props, meetings);
  const activeDay = calendar?.publicMeetingsDaysInTimeZone?.[activeIndex]?.startsAt;
  const firstHour = useFirstHour(activeDay, props);
  return (
    <AgendaView {...props}>
      <DaySwitcher
        {...{ PaginableManager, activeIndex, agendaView, calendar, onQuickSkip, setAgendaView }}
        showAttendeeControls
        hasViewSwitch={props.widgetConfig.showSwitch !== false}
        dayVisibility={props.daySwitcherVisible}
      />
      <div className="flexlist_body">
        <ListWrapper>
          <MeetingsTable
            // Cards that are there already would not get their descriptions.
            key={getAgendaView(agendaView).showDescription ? "described" : "plain"}
            {...props}
            alwaysShowSpeakers={props.widgetConfig.alwaysShowSpeakers}
          />
        </ListWrapper>
        {props.quickSkipperEnabled && activeDay && (
          <HourSkipper
            startsAt={activeDay.clone().hour(firstHour)}
            {...{ onQuickSkip, PaginableManager }}
            onToggleShow={props.onToggleQuickSkipperShow}
          />
        )}
      </div>
    </AgendaView>
  );
}

/*
 * Shows the days of the event's calendar as buttons and the sessions of one of them below. A click
 * keeps the name of a day; from that name the view finds the day again at each render and passes
 * its start and end to AgendaDay. The buttons appear only when there are at least two days.
 */
import { AgendaDay } from "imports/ui/first-screens/agenda-day";
import { Nothing } from "imports/ui/first-screens/message";
import { useDraft } from "imports/ui/first-screens/use-draft";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { byCurrentCommunityData as calendarData } from "korvessa-ui/containers/helpers/meetings/calendars";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { compose } from "korvessa-ui/util/compose/composer";
import { SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  calendar: RecordIn<"meetings-calendars"> | undefined;
  communityId: string | null | undefined;
  personId: string | null | undefined;
}>;

/** The sessions of the event, day by day. It opens with today, before the event with its first day. */
function AgendaView({ calendar, communityId, personId }: Props) {
  const formatDate = useDateTimeFormatter({ timeZone: calendar?.timeZone });
  // Only the name is kept, not the day itself. A kept name that is no longer in the calendar
  // matches nothing, and the default below applies.
  const [chosen, choose] = useDraft("agenda day");
  // Days that lack a start or an end are dropped, since the search needs both. The ISO text of the
  // start serves as name and as key, so no two days may start at the same moment.
  const days = (calendar?.publicMeetingsDays ?? []).flatMap(({ startsAt, endsAt }) =>
    startsAt && endsAt ? [{ startsAt, endsAt, name: startsAt.toISOString() }] : [],
  );
  // Read once when the view mounts, so that the default day does not change under the reader as
  // time passes.
  const [now] = useState(() => new Date());
  // The choice comes first, then the first day that has not ended, then the first of all. With
  // days on 3, 4 and 5 May, 1 May gives the 3rd and noon on 4 May the 4th; after the 5th it is the
  // 3rd again. This counts on days in ascending order. Without days it is undefined.
  const day = days.find(({ name }) => name === chosen) ?? days.find(({ endsAt }) => endsAt > now) ?? days[0];
  return (
    <>
      <h1>Agenda</h1>
      {!day && <Nothing>The programme is not out yet. It will appear here by itself.</Nothing>}
      {days.length > 1 && (
        <div role="group" aria-label="Day" className="days">
          {days.map((each) => (
            <button
              key={each.name}
              type="button"
              aria-pressed={each === day}
              onClick={() => choose(each.name)}
            >
              {formatDate(each.startsAt, { showDate: true, dateFormat: SHORT_WEEKDAY })}
            </button>
          ))}
        </div>
      )}
      {day && (
        <AgendaDay
          startsAt={day.startsAt}
          endsAt={day.endsAt}
          communityId={communityId}
          personId={personId}
        />
      )}
    </>
  );
}

const Agenda = compose(
  communityAware({ callerName: "Agenda" }),
  currentPersonAware(),
  calendarData(),
)(AgendaView);

export default function AgendaPage() {
  return <Agenda />;
}

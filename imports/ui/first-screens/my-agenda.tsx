/*
 * Shows the meetings in which the current person has a membership, under a heading for each day.
 * The composers bring the records, and the view sorts and groups the meetings and draws one
 * Sessions list for each group. With no meetings it draws a message instead, whose text and link
 * depend on whether somebody is signed in.
 */
import { Nothing } from "imports/ui/first-screens/message";
import { Sessions } from "imports/ui/first-screens/sessions";
import { withSurroundings } from "imports/ui/first-screens/with-surroundings";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { meetingsByHasMembership } from "korvessa-ui/containers/helpers/meetings/by-has-membership";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { compose } from "korvessa-ui/util/compose/composer";
import { LONG_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { groupBy, sortBy } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = ComponentProps<typeof Sessions> & Readonly<{ isLoggedIn: boolean }>;

/** The sessions that a member has joined, by day. */
function MyAgendaView({ meetings, memberships, rooms, isLoggedIn }: Props) {
  // No time zone is passed here, unlike in agenda.tsx; what gets formatted below is
  // startsAtInTimeZone, while the sorting goes by startsAt.
  const formatDate = useDateTimeFormatter();
  // Sorting has to come first: groupBy keeps the order of its input within a group, and the groups
  // stand in the order in which their first meeting was met. The formatted date is the key, so
  // meetings whose dates read the same share a heading. sortBy puts meetings without startsAt at
  // the end.
  const days = groupBy(sortBy(meetings, "startsAt"), ({ startsAtInTimeZone }) =>
    startsAtInTimeZone
      ? formatDate(startsAtInTimeZone, { showDate: true, dateFormat: LONG_WEEKDAY })
      : "Without a date",
  );
  return (
    <>
      <h1>My agenda</h1>
      {meetings.length === 0 && (
        <Nothing>
          <p>
            {isLoggedIn
              ? "You have not joined a session yet."
              : "Sign in to see the sessions that you have joined."}
          </p>
          <AppLink to={getUrl(isLoggedIn ? "MEETINGS" : "LOGIN")} className="button main">
            {isLoggedIn ? "See the agenda" : "Sign in"}
          </AppLink>
        </Nothing>
      )}
      {Object.entries(days).map(([day, sessions]) => (
        <section key={day}>
          <h2>{day}</h2>
          <Sessions meetings={sessions} memberships={memberships} rooms={rooms} />
        </section>
      ))}
    </>
  );
}

const MyAgenda = compose(
  communityAware({ callerName: "MyAgenda" }),
  currentPersonAware(),
  meetingsByHasMembership({ excludeDeclined: true }),
  withSurroundings,
  prepareData,
)(MyAgendaView);

/**
 * The page takes no props, as the composers above supply what the view needs.
 */
export default function MyAgendaPage() {
  return <MyAgenda />;
}

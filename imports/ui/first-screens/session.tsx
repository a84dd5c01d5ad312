/*
 * Shows the page of one session. The wrappers turn the route's parameters into the meeting with
 * its memberships, profiles and location, and add the id of the current person. SessionView sorts
 * the profiles by the role in their memberships into those on stage and those who come, and picks
 * out the visitor's own membership for Seat. Without a meeting it shows a notice that leads to the
 * agenda.
 */
import { Nothing } from "imports/ui/first-screens/message";
import { PersonCard } from "imports/ui/first-screens/person-card";
import { Seat } from "imports/ui/first-screens/seat";
import { useTimes } from "imports/ui/first-screens/session-card";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { PageProps } from "korvessa-ui/router/routes";
import { compose } from "korvessa-ui/util/compose/composer";
import { LONG_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import stripHtml from "korvessa-utilities/common/strip-html";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = Readonly<{
  meeting?: RecordIn<"meetings"> | undefined;
  memberships?: readonly RecordIn<"meetings-memberships">[];
  /**
   * Can have gaps where no profile was found; they are removed before the groups are made.
   */
  profiles?: readonly (RecordIn<"people-profiles"> | undefined)[];
  location?: Readonly<{ name: string }> | undefined;
  personId: string | null | undefined;
}>;

/** One session: what it is about, when and where, who speaks, who comes, and how to join. */
function SessionView({ meeting, memberships = [], profiles = [], location, personId }: Props) {
  const formatDate = useDateTimeFormatter();
  const timesOf = useTimes();
  // Comes after the two hooks, so that their order stays the same whether or not there is a
  // meeting.
  if (!meeting)
    return (
      <Nothing>
        <h1>This session is not there</h1>
        <p>It was taken out of the programme, or it is for others.</p>
        <AppLink to={getUrl("MEETINGS")} className="button main">
          See the agenda
        </AppLink>
      </Nothing>
    );
  const { startsAtInTimeZone: start, description = "" } = meeting;
  // Collects the ids of those who take part in another role than attendee. An attendee adds
  // nothing, and neither does a membership without a personId: from Ann as attendee and Bob in
  // another role, only Bob's id is kept.
  const speaking = new Set(
    memberships.flatMap((each) => (each.includesAttendeeRole() ? [] : (each.personId ?? []))),
  );
  const present = profiles.filter((profile) => profile !== undefined);
  // The two conditions are exact opposites, so each profile lands in one group only. Somebody
  // without a matching membership is put under "Who comes", and a group with nobody in it gets no
  // heading.
  const groups = [
    { title: "On stage", people: present.filter((each) => speaking.has(each.personId)) },
    { title: "Who comes", people: present.filter((each) => !speaking.has(each.personId)) },
  ];
  // The own membership is looked for only when there is a personId. Otherwise the missing id of a
  // visitor who is not signed in could equal that of a membership without one. The description is
  // shown as text, with its markup stripped.
  return (
    <article>
      <h1>{meeting.name}</h1>
      <p className="when">
        {[
          start && formatDate(start, { showDate: true, dateFormat: LONG_WEEKDAY }),
          timesOf(meeting),
          location?.name,
        ]
          .filter(Boolean)
          .join(" · ")}
      </p>
      <p>{stripHtml(description)}</p>
      <div className="card">
        <Seat
          meeting={meeting}
          membership={memberships.find((each) => personId && each.personId === personId)}
        />
      </div>
      {groups.map(
        ({ title, people }) =>
          people.length > 0 && (
            <section key={title}>
              <h2>{title}</h2>
              <ul className="cards">
                {people.map((profile) => (
                  <PersonCard key={profile._id} profile={profile} />
                ))}
              </ul>
            </section>
          ),
      )}
    </article>
  );
}

/**
 * Composed once for the module; doing this inside SessionPage would mount the whole page again at
 * each render.
 */
const Session = compose(
  communityAware({ callerName: "Session" }),
  currentPersonAware(),
  meetingById(),
)(SessionView);

/**
 * The parameters are meant for the wrappers; SessionView does not take them.
 */
export default function SessionPage({ routeParams }: PageProps) {
  return <Session routeParams={routeParams} />;
}

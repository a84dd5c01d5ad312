/*
 * Draws the whole agenda inside the manager's List, between a loader at each end. When the first
 * sort is by start, bandsOf cuts the meetings into days and bands, and each gets a heading over
 * its cards. Otherwise all cards stand in one group and show their day themselves. The headings
 * and groups carry the names made by bandsOf.
 */
import type { AgendaManager } from "korvessa-ui/components/meetings/agenda-manager";
import { bandsOf, inOrderOfTracks } from "korvessa-ui/components/meetings/table/bands";
import { DateBand } from "korvessa-ui/components/meetings/table/date-band";
import { Empty } from "korvessa-ui/components/meetings/table/empty";
import { Group } from "korvessa-ui/components/meetings/table/group";
import type { CardsProps, ListedMeeting } from "korvessa-ui/components/meetings/table/group";
import { Legend } from "korvessa-ui/components/meetings/table/legend";
import { TimeBand } from "korvessa-ui/components/meetings/table/time-band";
import { ListListing } from "korvessa-ui/components/shared/lists/listing";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import type { Community } from "korvessa-ui/contexts/community";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { maxBy, omit } from "korvessa-vendor/lodash";

type Props = CardsProps &
  Readonly<{
    meetings: readonly ListedMeeting[];
    community: Community;
    /**
     * Only the first entry matters here: its field chooses the layout and its order goes to
     * bandsOf. The meetings are expected to come sorted already.
     */
    sortBy?: readonly Sort[] | undefined;
    labels?: readonly RecordIn<"labels">[] | undefined;
    attributes?: readonly RecordIn<"profiles-attributes">[] | undefined;
    isLoading?: boolean | undefined;
    PaginableManager: AgendaManager;
  }>;

/**
 * Meetings without an end are dropped, and the rest are compared as milliseconds: ends at 10:00
 * and 10:45 give 10:45. If none has an end, the result is undefined.
 */
const lastEnd = (meetings: readonly ListedMeeting[]) =>
  maxBy(
    meetings.flatMap(({ endsAtInTimeZone }) => endsAtInTimeZone ?? []),
    Number,
  );

/** The labels whose colours mark meetings. */
function tracksIn({ labels = [], attributes = [] }: Pick<Props, "labels" | "attributes">) {
  // Colour is decided by the attribute, not the label, so the label sets of colour-coding
  // attributes are gathered first.
  const sets = new Set(
    attributes.flatMap(({ isColorCoding, labelSetId }) => (isColorCoding && labelSetId ? labelSetId : [])),
  );
  // Labels that belong to no set fall out here.
  return labels.filter(({ labelSetId }) => labelSetId && sets.has(labelSetId));
}

/** The agenda: meetings under their days and times; in another order one after the other. */
export function MeetingsTable(props: Props) {
  const { meetings, community, sortBy, isLoading = false, PaginableManager, agendaView } = props;
  const { List, LoaderTop, LoaderBottom, DateHeading, Group: GroupPart } = PaginableManager;
  // While loading, an empty list still draws the List and its loaders, so "No meetings found" does
  // not appear too early.
  if (meetings.length === 0 && !isLoading) return <Empty />;
  const isByTime = sortBy?.[0]?.field === "startsAt";
  // PaginableManager stays among these props because Group draws its cards through it. The name
  // and the meetings are set for each group below.
  const cards = { ...omit(props, "meetings", "isLoading"), component: Group };
  const { isPrintable } = getAgendaView(agendaView);
  // A band without an hour is named by its midnight and can share that name with a meeting at
  // 00:00, so the section's key also says whether there is a time. Tracks are ordered within a
  // band only, which leaves the times in place.
  return (
    <List component={ListListing}>
      {isPrintable && <Legend labels={tracksIn(props)} />}
      <LoaderTop key="loader-top" component={ButtonLoader} loading={isLoading} />
      {isByTime ? (
        bandsOf(meetings, community, sortBy[0]?.order).map((day) => (
          <section key={day.key} className="agenda-day">
            <DateHeading
              component={DateBand}
              name={day.name}
              id={`day-${day.key}`}
              date={day.date}
              {...{ agendaView, community }}
            />
            {day.bands.map((band) => (
              <section key={`${band.name}-${Boolean(band.time)}`}>
                <TimeBand
                  name={band.name}
                  id={`time-${band.name}`}
                  time={band.time}
                  endTime={lastEnd(band.meetings)}
                  {...{ agendaView, PaginableManager }}
                />
                <GroupPart
                  {...cards}
                  name={band.name}
                  meetings={
                    community.sortMeetingsInTimeBlockByTrack ? inOrderOfTracks(band.meetings) : band.meetings
                  }
                />
              </section>
            ))}
          </section>
        ))
      ) : (
        <GroupPart {...cards} name="all" meetings={meetings} showDay />
      )}
      <LoaderBottom key="loader-bottom" component={ButtonLoader} loading={isLoading} />
    </List>
  );
}

/*
 * Lists the organizations of a place and then its meetings, ordered by their start, as links. The
 * owner is told through onDraw once the list is in the page, so that it can make room for it.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { RelatedToFeature } from "korvessa-ui/containers/helpers/maps/helpers";
import { getMeetingUrl } from "korvessa-ui/containers/helpers/meetings/urls";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { sortBy } from "korvessa-vendor/lodash";
import { useEffect } from "korvessa-vendor/react";

type Props = Readonly<{
  related?: RelatedToFeature | undefined;
  /** Called when the links have been drawn, and need their room. */
  onDraw: () => void;
}>;

/** Who and what is to be found at a place. */
export function PlaceLinks({ related, onDraw }: Props) {
  const { organizations = [], meetings = [] } = related ?? {};
  // The pattern below removes only a trailing run of z with the spaces before it: "h:mm a z" would
  // give "ddd h:mm a".
  const { timeFormat = TimeFormat.AMPM } = useCommunity() ?? {};
  // There is no room for the time zone.
  const time = `ddd ${timeFormat.replace(/ z+$/, "")}`;
  // Stands before the early return because hooks must run in the same order on each render. It
  // therefore also runs after an empty first draw, and again when onDraw or either count changes;
  // an onDraw made anew on each render would be called each time.
  useEffect(onDraw, [onDraw, organizations.length, meetings.length]);
  if (organizations.length + meetings.length === 0) return null;
  return (
    <ul className="leaflet-map_popup-links">
      {organizations.map(({ organizationId, name }) => (
        <li key={organizationId}>
          <AppLink to={getUrl(TYPES.ORGANIZATION_DETAILS, { organizationId })}>{name}</AppLink>
        </li>
      ))}
      {sortBy(meetings, "startsAt").map((meeting) => (
        <li key={meeting._id}>
          <AppLink to={getMeetingUrl(meeting)}>
            {meeting.startsAtInTimeZone && (
              <span className="leaflet-map_popup-time">{meeting.startsAtInTimeZone.format(time)} </span>
            )}
            {meeting.name}
          </AppLink>
        </li>
      ))}
    </ul>
  );
}

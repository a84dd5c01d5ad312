/*
 * Draws the event's welcome from the current community, with links to the agenda and to the
 * attendees.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { describeEventDays } from "korvessa-utilities/common/date-time/event-days";
import { getUrl } from "korvessa-utilities/constants/system-pages";

/** The first page of an event: what it is, when and where. */
export default function Home() {
  const community = useCommunity();
  // Nothing can be shown before the community is known. The hook stands above this return because
  // hooks must run at every render.
  if (!community) return null;
  const { name, description, location } = community;
  // Empty parts are filtered out before joining, so an event without a location gets no dangling
  // dot after its days.
  return (
    <section className="welcome">
      <h1>{name}</h1>
      <p className="when">{[describeEventDays(community), location].filter(Boolean).join(" · ")}</p>
      {description && <p>{description}</p>}
      <p className="choices">
        <AppLink to={getUrl("MEETINGS")} className="button main">
          See the agenda
        </AppLink>
        <AppLink to={getUrl("ATTENDEES")} className="button">
          Find people
        </AppLink>
      </p>
    </section>
  );
}

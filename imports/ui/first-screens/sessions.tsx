/*
 * Lists sessions as cards and gives each one the visitor's membership and the name of its room. It
 * does not sort: the cards stand in the order in which the meetings arrive.
 */
import { SessionCard } from "imports/ui/first-screens/session-card";
import type { Surroundings } from "imports/ui/first-screens/with-surroundings";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";

/**
 * The surroundings bring memberships by meeting id and rooms by location id, so each card needs a
 * lookup and no search.
 */
type Props = Surroundings &
  Readonly<{ meetings: readonly (RecordIn<"meetings"> & Prepared)[]; isLoading?: boolean | undefined }>;

/** Sessions in the order of their start. */
export const Sessions = ({ meetings, memberships, rooms, isLoading }: Props) => (
  <ul className="sessions" aria-busy={isLoading}>
    {meetings.map((meeting) => (
      <SessionCard
        key={meeting._id}
        meeting={meeting}
        membership={memberships.get(meeting._id)}
        room={rooms.get(meeting.locationId ?? "")}
      />
    ))}
  </ul>
);

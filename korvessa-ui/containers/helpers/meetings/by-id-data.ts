/*
 * Sets up the general `byIdData` for one meeting: an id is picked from the props or the route, and
 * the meeting found by it is passed to `findRelated` for what belongs to it.
 */
import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { findRelated } from "korvessa-ui/containers/helpers/meetings/related";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Ids = RouteProps &
  Readonly<{
    meetingId?: string | null | undefined;
    resourceId?: string | null | undefined;
    meetingIdToCheckIn?: string | null | undefined;
  }>;

/** Brings a meeting, with its place, its people and organisations, and the reader's own note. */
export default byIdData({
  collection: COLLECTIONS_NAMES.MEETINGS,
  propName: "meeting",
  publicationName: "meetings/meetings#byId",
  shouldBlock: true,
  propsToWatch: ["meetingId", "resourceId", "meetingIdToCheckIn"],
  // The first id that is not empty wins, so a `meetingId` given as a prop goes before the one in
  // the route, and `meetingIdToCheckIn` counts only when the other three are missing.
  idPropFilter: ({ meetingId, routeParams, resourceId, meetingIdToCheckIn }: Ids) =>
    meetingId || routeParams?.["meetingId"] || resourceId || meetingIdToCheckIn,
  // As long as there is no meeting, no related properties are added.
  moreResults: (meeting: RecordIn<"meetings"> | undefined): Partial<ReturnType<typeof findRelated>> =>
    meeting ? findRelated(meeting) : {},
});

/*
 * Takes a meeting and a person from the route or the props, subscribes to that person's membership
 * and gives it once it has loaded. There are three outcomes for a view to tell apart: nothing
 * given while loading, no `membership` property when an id is missing, and an undefined
 * `membership` when the person has no place in the meeting.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { getIdFromRouteParamsOrProps } from "korvessa-ui/containers/helpers/helpers";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = RouteProps &
  Readonly<{ meetingId?: string | null | undefined; personId?: string | null | undefined }>;

type Added = Readonly<{ membership?: RecordIn<"meetings-memberships"> | undefined }>;

/** Brings somebody's place in a meeting. */
const forMeetingAndPersonData = () =>
  composeWithTracker(
    (props: Needed, onData: OnData<Added>) => {
      const meetingId = getIdFromRouteParamsOrProps(props, "meetingId");
      const personId = getIdFromRouteParamsOrProps(props, "personId");
      if (!meetingId || !personId) return onData(null, {});
      // The publication takes a list of meetings, so the single id is wrapped in one.
      const terms = { personId, meetingIds: [meetingId] };
      // Without this wait somebody who does take part would at first look as if they did not.
      if (subscribe("meetings/memberships#byOwner", terms).isLoading()) return;
      const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
      onData(null, { membership: memberships.findOne({ personId, meetingId }) });
    },
    { propsToWatch: ["personId", "meetingId", "routeParams"] },
  );

export default forMeetingAndPersonData;

/*
 * Gathers meetings and roles, each given singly, as a list or both, into two lists of ids, and
 * gives the memberships that match one of each. The server gets the ids first; the browser's
 * collection is read with the same ids once the subscription has loaded.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

/**
 * Records may still be missing while a parent loads them, so null and undefined are allowed.
 */
type Given = Readonly<{ _id: string }> | null | undefined;

type Needed = Readonly<{
  meeting?: Given;
  meetings?: readonly Given[] | undefined;
  role?: Given;
  roles?: readonly Given[] | undefined;
}>;

type Added = Readonly<{ memberships?: RecordIn<"meetings-memberships">[] }>;

/**
 * Puts the single record before the list and skips gaps: "a" with a list of null and "b" gives "a"
 * and "b". A record given both ways comes twice, which makes no difference to `$in`.
 */
const idsOf = (one: Given, more: readonly Given[] = []): string[] =>
  [one, ...more].flatMap((record) => record?._id ?? []);

/** Brings who has one of the roles in one of the meetings. */
const forMeetingsAndRolesData = () =>
  composeWithTracker(
    ({ meeting, meetings, role, roles }: Needed, onData: OnData<Added>) => {
      const [meetingIds, rolesIds] = [idsOf(meeting, meetings), idsOf(role, roles)];
      // Both sides are needed: meetings without roles, or roles without meetings, ask nothing and
      // leave `memberships` out.
      if (meetingIds.length === 0 || rolesIds.length === 0) return onData(null, {});
      if (subscribe("meetings/memberships#byMeeting", { meetingIds, rolesIds }).isLoading()) return;
      // A membership holds several roles, and one of those asked for is enough.
      const selector = { meetingId: { $in: meetingIds }, rolesIds: { $in: rolesIds } };
      onData(null, {
        memberships: getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).find(selector).fetch(),
      });
    },
    { propsToWatch: ["meeting", "meetings", "role", "roles"] },
  );

export default forMeetingsAndRolesData;

import { getCollection } from "korvessa-platform/collection/registry";
import { now } from "korvessa-platform/reactivity/now";
import { LISTED_MEETING_FIELDS, SOONEST_FIRST } from "korvessa-collections/models/meetings/listed-fields";
import { type CommunityProps, propNameOr, type RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

/** So many are shown; of the others the view says how many there are. */
const SHOWN = 4;

type Needed = CommunityProps & Readonly<{ personId?: string | null | undefined; limit?: number | undefined }>;

type Added<Prop extends string> = Readonly<Record<Prop, RecordIn<"meetings">[]>> &
  Readonly<{ extraMeetingsCount: number }>;

/** Finds the next meetings of a person. */
export const trackerComposer =
  ({ propName }: Readonly<{ propName: string }>) =>
  ({ communityId, personId, limit = SHOWN }: Needed, onData: OnData<object>): void => {
    // Visitors have no meetings, and nothing to ask for.
    if (personId && subscribe("meetings/meetings#UpcomingForUser", { limit }).isLoading()) return;
    const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
    const ids =
      personId && communityId ? memberships.getActiveOrPendingMeetingsIds(communityId, personId) : [];
    // Without an end a meeting stays, also long after it has begun.
    const isToCome = { $or: [{ _endsAt: { $gte: now() } }, { _endsAt: null }] };
    const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS)
      .find(
        { _id: { $in: ids }, canceledAt: null, ...isToCome },
        { sort: SOONEST_FIRST, limit, fields: LISTED_MEETING_FIELDS },
      )
      .fetch();
    onData(null, { [propName]: meetings, extraMeetingsCount: Math.max(0, ids.length - SHOWN) });
  };

/** Brings the next meetings of the person, and how many they have besides. */
export function meetingsByMembershipUpcoming<const Prop extends string = "meetings">(
  options?: Readonly<{ propName?: Prop }>,
): Composer<Added<Prop>, Needed>;
export function meetingsByMembershipUpcoming({ propName }: Readonly<{ propName?: string }> = {}) {
  return composeWithTracker<object, Needed>(trackerComposer({ propName: propNameOr(propName, "meetings") }), {
    propsToWatch: ["personId", "communityId", "limit"],
  });
}

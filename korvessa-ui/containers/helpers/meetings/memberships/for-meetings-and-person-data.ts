/*
 * Looks up one person's memberships in all the given meetings with a single subscription, and
 * waits for it before giving anything. With `accumulate` several such containers can be put one
 * inside the other, each adding what it has found to the `memberships` handed down to it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { compact, uniqBy } from "korvessa-vendor/lodash";

type Membership = RecordIn<"meetings-memberships">;

type Needed = Readonly<{
  personId?: string | null | undefined;
  meetings?: readonly Readonly<{ _id: string }>[] | undefined;
  /**
   * Read only with `accumulate`. Gaps are allowed, and `compact` takes them out.
   */
  memberships?: readonly (Membership | undefined)[] | undefined;
}>;

type Added = Readonly<{ memberships?: Membership[] }>;

/** Brings somebody's places in several meetings; with `accumulate` after those that the parent has given. */
const forMeetingsAndPersonData = ({ accumulate = false }: Readonly<{ accumulate?: boolean }> = {}) =>
  composeWithTracker(
    ({ personId, meetings = [], memberships: given = [] }: Needed, onData: OnData<Added>) => {
      const meetingIds = meetings.map(({ _id }) => _id);
      // With no meetings or no person there is nothing to ask, and this container gives no
      // `memberships` of its own.
      if (meetingIds.length === 0 || !personId) return onData(null, {});
      if (subscribe("meetings/memberships#byOwner", { personId, meetingIds }).isLoading()) return;
      const found = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
        .find({ personId, meetingId: { $in: meetingIds } })
        .fetch();
      // `uniqBy` keeps the first record of each `_id`, so a given one wins over the same one found
      // here: given "a" and a gap, found "a" and "b", the result is the given "a" and then "b".
      onData(null, { memberships: accumulate ? uniqBy([...compact(given), ...found], "_id") : found });
    },
    { propsToWatch: ["meetings", "personId", "memberships"] },
  );

export default forMeetingsAndPersonData;

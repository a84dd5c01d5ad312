/*
 * Asks the server twice for meetings by membership, once for the person and once for the
 * recipients, and gives both as separate lists. Each list is found in two steps: the memberships
 * in the browser first, then the meetings that they name. Neither subscription is waited for, so
 * the lists can be given before all records have come.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{
    personId?: string | null | undefined;
    recipientsIds?: readonly string[] | undefined;
  }>;

type Added = Readonly<{ meetings: RecordIn<"meetings">[]; recipientMeetings: RecordIn<"meetings">[] }>;

const PUBLICATION = "meetings/meetings#byHasMembership";

/** Brings the meetings of a person, and those of whom they invite: what is still to come of them, too. */
export const meetingsByHasMembership = ({
  excludeDeclined = false,
}: Readonly<{ excludeDeclined?: boolean }> = {}) => {
  const meetingsOf = (memberships: readonly RecordIn<"meetings-memberships">[], communityId: string) => {
    // Declined memberships go before the ids are taken. A meeting that one recipient has declined
    // still comes if the membership of another names it.
    const kept = excludeDeclined ? memberships.filter((one) => !one.includesDeclinedRole()) : memberships;
    // A membership without a meeting id adds nothing, since `flatMap` drops the empty list.
    const ids = kept.flatMap(({ meetingId }) => meetingId ?? []);
    if (ids.length === 0) return [];
    return getCollection(COLLECTIONS_NAMES.MEETINGS).findBy("ids", { ids, communityId }).fetch();
  };

  return composeWithTracker(
    ({ communityId, personId, recipientsIds = [] }: Needed, onData: OnData<Added>) => {
      // Without a community nothing is asked, and the view gets two empty lists instead of
      // waiting.
      if (!communityId) return onData(null, { meetings: [], recipientMeetings: [] });
      // The person may be among the recipients: with `personId` "a" and recipients "a" and "b"
      // only "b" is left, so their own memberships are not read a second time as a recipient's.
      const peopleIds = recipientsIds.filter((id) => id !== personId);
      subscribe(PUBLICATION, { communityId, personId });
      subscribe(PUBLICATION, { communityId, peopleIds });
      const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
      const own = personId ? memberships.findBy("personId", { communityId, personId }).fetch() : [];
      const recipients =
        peopleIds.length > 0 ? memberships.findBy("peopleIds", { communityId, peopleIds }).fetch() : [];
      onData(null, {
        meetings: meetingsOf(own, communityId),
        recipientMeetings: meetingsOf(recipients, communityId),
      });
    },
    { propsToWatch: ["personId", "recipientsIds", "communityId"] },
  );
};

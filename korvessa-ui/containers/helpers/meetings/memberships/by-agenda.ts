/*
 * Turns the agenda's meetings and roles into ids, subscribes to the matching memberships and gives
 * those that the browser already holds. The subscription is not waited for, so an agenda can be
 * drawn before its memberships are there, and the first list may be empty or incomplete.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type WithId = Readonly<{ _id: string }>;

type Needed = CommunityProps &
  Readonly<{
    personId?: string | null | undefined;
    meetings?: readonly WithId[] | undefined;
    roles?: readonly WithId[] | undefined;
  }>;

type Added = Readonly<{ memberships?: RecordIn<"meetings-memberships">[] }>;

/**
 * A list that is not given counts as an empty one.
 */
const idsOf = (records: readonly WithId[] = []): string[] => records.map(({ _id }) => _id);

/** Brings who takes part in an agenda's meetings, as far as it shows them: the reader, and certain roles. */
const byAgenda = () =>
  composeWithTracker(
    ({ personId, communityId, meetings, roles }: Needed, onData: OnData<Added>) => {
      const [meetingIds, rolesIds] = [idsOf(meetings), idsOf(roles)];
      // All four terms are needed. If one is missing `memberships` is left out, which a view can
      // tell from an empty list, where the question was asked but nobody found.
      if (meetingIds.length === 0 || rolesIds.length === 0 || !personId || !communityId)
        return onData(null, {});
      // The same terms go to the server and to the browser's own query; a term added to one alone
      // would make the two disagree about who belongs to the agenda.
      const terms = { personId, communityId, rolesIds, meetingIds };
      subscribe("meetings/memberships#byAgenda", terms);
      const memberships = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findBy("agenda", terms);
      onData(null, { memberships: memberships.fetch() });
    },
    { propsToWatch: ["meetings", "roles", "personId", "communityId"] },
  );

export default byAgenda;

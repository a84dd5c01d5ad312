import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{
    personId?: string | null | undefined;
    page?: Pick<RecordIn<"pages">, "systemPageType"> | undefined;
  }>;

/** The terms by which the agenda is found, beside what its reader searches for. */
type Scope = Readonly<{
  showMyAgenda: boolean;
  includeIds?: readonly string[];
  ignoreIsPrivate?: true;
  withChildren?: true;
}>;

/**
 * On the page "My Agenda" the list holds what the member takes part in and is invited to: private meetings, and those
 * inside other ones, too.
 */
export const withAgendaScope = composeWithTracker(
  ({ communityId, personId, page }: Needed, onData: OnData<Scope>) => {
    if (page?.systemPageType !== TYPES.MY_AGENDA) return onData(null, { showMyAgenda: false });
    const own = { showMyAgenda: true, ignoreIsPrivate: true, withChildren: true } as const;
    if (!personId || !communityId) return onData(null, { ...own, includeIds: [] });
    const isLoading = [
      subscribe("meetings/roles#byCurrentCommunity", { communityId }),
      subscribe("meetings/memberships#byPeopleIds", { communityId, peopleIds: [personId] }),
    ].some((subscription) => subscription.isLoading());
    if (isLoading) return undefined;
    const includeIds = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS)
      .getActiveOrPendingMeetingsIds(communityId, personId)
      .toSorted();
    return onData(null, { ...own, includeIds });
  },
  { propsToWatch: ["communityId", "personId", "page"] },
  { composerName: "withAgendaScope" },
);

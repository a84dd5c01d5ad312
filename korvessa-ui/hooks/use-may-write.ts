import { getCollection } from "korvessa-platform/collection/registry";
import { mayWrite } from "korvessa-ui/components/shared/controls/permissions";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Place = Readonly<{
  forumId?: string | null | undefined;
  /** Only some will read it, also where all read the rest. */
  isPrivate?: boolean | undefined;
}>;

/**
 * Whether the event's rules let the current person write in a forum. Visitors are asked to sign in first, so nothing is
 * refused to them here.
 */
export function useMayWrite({ forumId, isPrivate = false }: Place): boolean {
  const profile = memberProfile(useCurrentUser().profile);
  return useTracker(() => {
    const communityId = profile?.communityId;
    if (!communityId) return true;
    const forum = forumId ? getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOne(forumId) : undefined;
    return mayWrite(communityId, profile, isPrivate || Boolean(forum?.isPrivate));
  }, [profile, forumId, isPrivate]);
}

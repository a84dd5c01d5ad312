/*
 * Looks up a lead in the browser's collections, along with its community and the profile of the
 * person it is about, and adds the current user's profile.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, LEADS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** A lead that the browser has, with its person and the reader. */
export function useLeadAndRelated({
  leadId,
  communityId,
}: Readonly<{ leadId: string | null | undefined; communityId: string }>) {
  const { profile: currentPersonProfile } = useCurrentUser();
  const found = useTracker(() => {
    // Without an id nothing is looked up. The communityId in the query keeps a lead of another
    // community from being found, and without a lead the person's profile stays undefined too.
    const lead = leadId ? getCollection(LEADS).findOne({ _id: leadId, communityId }) : undefined;
    const personId = lead?.personId;
    return {
      community: getCollection(COMMUNITIES).findOne(communityId),
      lead,
      leadPersonProfile: personId
        ? getCollection(PEOPLE_PROFILES).findOne({ personId, communityId })
        : undefined,
    };
  }, [leadId, communityId]);
  return { ...found, currentPersonProfile };
}

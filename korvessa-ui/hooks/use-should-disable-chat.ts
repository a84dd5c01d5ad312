import { getCollection } from "korvessa-platform/collection/registry";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useIsSomeFeatureEnabled } from "korvessa-ui/hooks/use-is-some-feature-enabled";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

/** Whether the chat of the meeting on the present page is closed for the current person. */
export function useShouldDisableChat(): boolean {
  const { profile, personId } = useCurrentUser();
  const isClosedEverywhere = useIsSomeFeatureEnabled(COMMUNITY_FEATURES.EMERGENCY_DISABLE_CHAT);
  const { meetingId } = useRouteParams();
  const membership = profile && "membership" in profile ? profile.membership : undefined;
  const isExempt = Boolean(membership?.isAdmin || membership?.isKorvessaAdmin);
  return useTracker(() => {
    if (isExempt || !meetingId) return false;
    const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
    if (!meeting || !(meeting.isChatDisabled || isClosedEverywhere)) return false;
    const seat = meeting.getMembershipFor({ personId });
    return !(seat?.includesWebinarHost() || seat?.includesWebinarPanelist());
  }, [isExempt, meetingId, personId, isClosedEverywhere]);
}

export default useShouldDisableChat;

/*
 * Takes the meeting from the address and the id and membership from the current user, then lets
 * the meeting's own document decide, inside a tracker that follows the collection.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Whether the chat of the meeting on the present page is closed for the current person. */
export function useShouldDisableChat(): boolean {
  const { profile, personId } = useCurrentUser();
  const { meetingId } = useRouteParams();
  const membership = memberProfile(profile)?.membership;
  return useTracker(() => {
    const meeting = meetingId ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
    // With no meeting in the address, or no document for it in the collection, the chat counts as
    // open.
    return meeting?.isChatClosedFor({ personId, membership }) ?? false;
  }, [meetingId, personId, membership]);
}

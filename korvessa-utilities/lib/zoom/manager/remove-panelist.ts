import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { removePanelist as removeFromService } from "korvessa-utilities/lib/zoom/zoom-api";

/** Somebody no longer presents the webinar: their way in is closed. Their membership, or the meeting, may be gone. */
export async function removePanelist({
  zoomPanelistId,
  ...membership
}: Readonly<Record<"meetingId" | "communityId" | "personId" | "zoomPanelistId", string>>): Promise<void> {
  const { meetingId, communityId } = membership;
  if (!getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId)) return;
  await removeFromService(meetingId, communityId, zoomPanelistId);
  getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).update(
    { ...membership, "externalWebinar.zoomPanelistId": zoomPanelistId },
    { $unset: { "externalWebinar.joinUrl": "", "externalWebinar.zoomPanelistId": "" } },
    { communityId, noHooks: true },
  );
}

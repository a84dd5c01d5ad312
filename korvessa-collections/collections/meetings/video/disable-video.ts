/*
 * Takes a meeting off video in one atomic step. It clears the video fields of the meeting, then
 * the externalWebinar of its memberships, and at last hands the meeting to createForum. Neither
 * update runs hooks.
 */
import { createForum } from "korvessa-collections/collections/meetings/create-forum";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The meeting is no longer held at the video service, and nobody has a way in any more. */
export function disableVideo({
  meetingId,
  communityId,
}: Readonly<{ meetingId: string; communityId: string }>): void {
  const options = { communityId, noHooks: true };
  atomic(() => {
    getCollection(COLLECTIONS_NAMES.MEETINGS).update(
      { _id: meetingId, communityId },
      {
        $unset: { enabledForZEMLO: "", externalWebinar: "", meetingZEMLOMode: "", enabledForAutoRecord: "" },
      },
      options,
    );
    getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).update(
      { meetingId, communityId },
      { $unset: { externalWebinar: "" } },
      { ...options, multi: true },
    );
    // Read only after the updates, so createForum sees the meeting without its video fields. If
    // the meeting is gone, its memberships are still cleared and no forum is made.
    const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
    if (meeting) createForum(meeting);
  });
}

/*
 * Asks for a forum by the ids of meeting and community, if the community has the feature for
 * meeting messages. When the community is not found, the condition is undefined and nothing is
 * made.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

/** Where the meeting's people talk about it, as it is held now. */
export function createForum(meeting: Meeting): void {
  const { _id: meetingId, communityId } = meeting;
  if (meeting.community()?.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_MESSAGES))
    getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOrCreate({ meetingId, communityId });
}

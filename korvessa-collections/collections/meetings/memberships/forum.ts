import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Membership from "korvessa-collections/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What is written in a private meeting goes to its members: a new one reads all of it, one who has left nothing. */
export function updateMessages(
  { personId }: Membership,
  meeting: Meeting | undefined,
  { removed = false } = {},
): void {
  if (!meeting?.isPrivate || !personId) return;
  const { _id: meetingId, communityId } = meeting;
  const forums = getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).find({ meetingId, communityId });
  const forumId = { $in: forums.map(({ _id }) => _id) };
  const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
  if (removed)
    messages.update(
      { forumId, communityId, recipientsIds: personId },
      { $pull: { recipientsIds: personId } },
      { multi: true },
    );
  else
    messages.update(
      { forumId, communityId, recipientsIds: { $ne: personId } },
      { $addToSet: { recipientsIds: personId } },
      { multi: true },
    );
}

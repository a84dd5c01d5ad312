/*
 * Subscribes to the private message forum of the community, then looks it up among the forums held
 * locally. Unless the caller turns shouldBlock off, nothing is handed over until it is found.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FORUM_TYPES } from "korvessa-utilities/constants/messages";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Added = Readonly<{ forum: RecordIn<"messages-forums"> | undefined }>;

/** Brings the forum in which the community's members write to each other. */
const forumsByIsPrivate = ({ shouldBlock = true }: Readonly<{ shouldBlock?: boolean }> = {}) =>
  composeWithTracker(
    ({ communityId }: CommunityProps, onData: OnData<Added>) => {
      subscribe("messages/forums#byPrivateMessage", { communityId });
      const forums = getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS);
      // Repeats the conditions in full, because other containers put their forums into the same
      // collection.
      const forum = forums.findOne({ isPrivate: true, type: FORUM_TYPES.INBOX, communityId });
      // With shouldBlock off, the component is drawn with an undefined forum in the meantime.
      if (forum || !shouldBlock) onData(null, { forum });
    },
    { propsToWatch: [] },
    { composerName: "forumsByIsPrivateTracker" },
  );

export default forumsByIsPrivate;

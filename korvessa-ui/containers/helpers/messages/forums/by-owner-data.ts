/*
 * Finds one forum, either through its owner, a meeting or an organisation, or by its own id. Both
 * go through the same subscription but differ while it loads and in how the forum is then looked
 * up. An owner wins over a forumId that is given as well.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CHAT_CONFIG } from "korvessa-utilities/constants/messages";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { MEETINGS, MESSAGES_FORUMS } = COLLECTIONS_NAMES;

type Forum = RecordIn<typeof MESSAGES_FORUMS>;

type Needed = CommunityProps &
  Readonly<{
    forumId?: string | undefined;
    meetingId?: string | undefined;
    organizationId?: string | undefined;
  }>;

/**
 * A meeting can have a chat and an ordinary forum, told apart by maxLevel: with hasChat() true the
 * forum must have the chat's maxLevel, otherwise any other. A meeting that is not held locally, or
 * an organisation alone, therefore gets the ordinary kind.
 */
function findOf({ communityId, meetingId, organizationId }: Needed): Forum | undefined {
  const meeting = meetingId ? getCollection(MEETINGS).findOne(meetingId) : undefined;
  const { maxLevel } = CHAT_CONFIG;
  return getCollection(MESSAGES_FORUMS).findOne({
    communityId,
    ...(meetingId && { meetingId }),
    ...(organizationId && { organizationId }),
    maxLevel: meeting?.hasChat() ? maxLevel : { $ne: maxLevel },
  });
}

type Found = Readonly<{ forum?: Forum | undefined; isForumLoading?: boolean }>;

/** Brings the forum of a meeting or an organisation, or the one that is named. */
const forumsByOwner = () =>
  composeWithTracker(
    (props: Needed, onData: OnData<Found>) => {
      const { communityId, forumId, meetingId, organizationId } = props;
      // Nothing to look for, so the component gets empty props instead of waiting.
      if (!communityId || !(forumId || meetingId || organizationId)) return onData(null, {});
      const terms = { communityId, meetingId, id: forumId, organizationId };
      // Only an owned forum reports isForumLoading while the subscription loads.
      const isOwned = meetingId || organizationId;
      // How a forum that is named lays out its messages only the forum says: nothing else is drawn before.
      if (subscribe("messages/forums#byOwner", terms).isLoading())
        return isOwned && onData(null, { isForumLoading: true });
      onData(null, {
        forum: isOwned ? findOf(props) : getCollection(MESSAGES_FORUMS).findOneBy("owner", terms),
      });
    },
    { propsToWatch: ["forumId", "meetingId", "organizationId"] },
  );

export default forumsByOwner;

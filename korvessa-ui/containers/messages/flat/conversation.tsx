/*
 * Shows one conversation in full: its first message, the replies, and the profiles of the others
 * who take part. The message comes from threadData, and without one a note that nothing was found
 * is shown instead.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Conversation as ConversationView } from "korvessa-ui/components/messages/flat/conversation";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { threadData } from "korvessa-ui/containers/messages/indexed/thread/thread";
import { NotFound } from "korvessa-ui/containers/messages/not-found";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

const { MESSAGES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

function findConversation(message: Message, personId: string | null | undefined) {
  const { _id: postId, communityId, authorId, recipientsIds } = message;
  // If a writes to b and c, then b gets a and c. An author who is also a recipient counts once,
  // and missing ids are dropped.
  const others = uniq([authorId, ...(recipientsIds ?? [])]).filter((id) => id && id !== personId);
  return {
    messages: getCollection(MESSAGES)
      .find({ $or: [{ _id: postId }, { postId }], communityId }, { sort: { createdAt: 1 } })
      .fetch(),
    partners: getCollection(PEOPLE_PROFILES)
      .find({ personId: { $in: others }, communityId })
      .fetch(),
  };
}

type Props = BoardProps & Readonly<{ message?: Message | undefined }>;

/**
 * Kept apart from Conversation so that the hook runs only when there is a message, as hooks may
 * not be called conditionally.
 */
function Found({ message, ...board }: BoardProps & Readonly<{ message: Message }>) {
  const { personId } = board;
  const found = useTracker(() => findConversation(message, personId), [message._id, personId]);
  return <ConversationView {...board} {...found} message={message} />;
}

/** Brings the open conversation, all of it. */
export const Conversation = threadData(({ message, ...board }: Props) =>
  message ? (
    <Found {...board} message={message} />
  ) : (
    <section className="inbox_open m-empty">
      <NotFound />
    </section>
  ),
);

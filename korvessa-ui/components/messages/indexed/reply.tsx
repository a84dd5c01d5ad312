/*
 * Shows author, time and a short beginning of the latest answer, or nothing while a topic has
 * none.
 */
import { Message } from "korvessa-ui/components/messages/indexed/message";
import { avatarOf } from "korvessa-ui/components/messages/thread/participant";
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import type { Message as MessageRecord } from "korvessa-ui/components/messages/types";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { useTracker } from "korvessa-ui/hooks/use-tracker";

/** What was answered last to a topic. */
export function Reply({ message }: Readonly<{ message: MessageRecord }>) {
  // The count includes the topic itself, so 1 or a missing count means no answer, and 2 means the
  // first one.
  const hasReplies = (message.totalMessagesCount ?? 1) > 1;
  // Without answers the search is spared. As hasReplies is a dependency, the first answer sets it
  // off.
  const { latest, author } = useTracker(() => {
    const found = hasReplies ? message.mostRecentMessage(true) : undefined;
    return { latest: found, author: found?.authorProfile() };
  }, [message._id, hasReplies]);
  // The message found may be the topic itself, which is not an answer.
  if (!latest || latest.isRoot) return null;
  return (
    <article className="index_reply">
      {author && (
        <Portrait className="index_reply-author-photo" person={author} photoUrl={avatarOf(author)} />
      )}{" "}
      <span className="index_reply-author-name">{author?.getFullName() || "unknown"}</span>{" "}
      <RelativeTime className="index_reply-timestamp" date={latest.createdAt} />
      <Message className="index_reply-text" message={latest} bodyLimit={45} />
    </article>
  );
}

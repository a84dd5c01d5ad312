/*
 * Draws one topic of the index as a link, with its author, the beginning of its text, the last
 * answer and its counts. The related records are read together in one tracker, and without a forum
 * nothing is drawn. A plain click is passed to onClick, while one with a modifier key is left to
 * the link. The link has an address only on a system page and for a topic that has an id.
 */
import { Message } from "korvessa-ui/components/messages/indexed/message";
import { Reply } from "korvessa-ui/components/messages/indexed/reply";
import { avatarOf } from "korvessa-ui/components/messages/thread/participant";
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import type { Message as MessageRecord } from "korvessa-ui/components/messages/types";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { clsx } from "korvessa-vendor/clsx";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  appRouter: AppRouter;
  message: MessageRecord;
  /**
   * Not called for clicks with Meta, Ctrl or Shift.
   */
  onClick: (event: MouseEvent) => void;
  isSelected?: boolean | undefined;
  /** The address names the open topic. */
  isSystemPage?: boolean | undefined;
}>;

/** A topic in the index of a board. */
function IndexItem({ appRouter, message, onClick, isSelected = false, isSystemPage = false }: Props) {
  const { _id: messageId, forumId, authorId } = message;
  // The place is the name of the organization, or that of the forum if there is none. A forum with
  // a meeting gives no place, since the meeting is already named at the top of the item.
  const { forum, meeting, place, author } = useTracker(() => {
    const found = message.forum();
    const meetingOfForum = found?.meeting();
    return {
      forum: found,
      meeting: meetingOfForum,
      place: meetingOfForum ? undefined : (found?.organization()?.name ?? found?.name),
      author: message.authorProfile(),
    };
  }, [messageId, forumId, authorId]);
  // Comes after the tracker, so that the hook runs in every render; once the forum is found, the
  // item appears.
  if (!forum) return null;
  const open = (event: MouseEvent): void => {
    // With a key the reader wants another tab.
    if (event.metaKey || event.ctrlKey || event.shiftKey) return;
    // Keeps the browser from following the address, as the topic is opened by onClick.
    event.preventDefault();
    onClick(event);
  };
  // The total includes the topic itself: 5 messages are shown as 4 replies, and a missing count is
  // taken as 1 and shown as 0.
  const { isPinned, createdAt, totalMessagesCount, likedCount } = message;
  // A topic that is still being written has no id, and nothing to tell of it.
  const subject = message.subject || (messageId ? undefined : "New discussion");
  // A stored topic without a subject gets no heading at all. One without an id gets neither an
  // address nor a footer.
  return (
    <AppLink
      className={clsx("index_item", { "m-active": isSelected, "m-pinned": isPinned })}
      aria-current={isSelected || undefined}
      to={isSystemPage && messageId ? appRouter.url((at) => at.updateQuery({ messageId }).value) : undefined}
      onClick={open}
    >
      {isPinned && (
        <span className="index_pin" title="Pinned">
          <Icon name="far fa-thumbtack" />
        </span>
      )}
      {meeting && (
        <span className="index_meeting">
          <span className="index_meeting-track" /> In meeting: {meeting.name}
        </span>
      )}
      {author && (
        <div className="index_author">
          <Portrait className="index_author-photo" person={author} photoUrl={avatarOf(author)} />
          <div>
            <div className="index_author-name">{author.getFullName()}</div>
            <div className="index_author-company">{author.companyName}</div>
          </div>
        </div>
      )}
      {subject && (
        <h3 className="index_subject" data-cy="index-subject">
          {subject}
        </h3>
      )}
      <Message className="index_message" message={message} />
      <Reply message={message} />
      {messageId && (
        <footer className="index_footer">
          <span className="index_replies">
            <Icon name="far fa-reply" /> {(totalMessagesCount ?? 1) - 1} | <Icon name="far fa-thumbs-up" />{" "}
            {likedCount ?? 0}
          </span>
          <span className="index_timestamp">
            Posted <RelativeTime className="index_time" date={createdAt} />
            {place && ` in ${place}`}
          </span>
        </footer>
      )}
    </AppLink>
  );
}

export default compose(withAppRouter(), styleNames())(IndexItem);

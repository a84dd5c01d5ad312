/*
 * Draws the line above a message: its author, its date, a mark if it is pinned and its menu.
 * Forum, meeting and author are looked up from the message in one tracker, and the router tells
 * which page the reader is on. From these it decides whether to name the meeting and whether the
 * menu gets a link to copy.
 */
import MessageControls from "korvessa-ui/components/messages/thread/controls";
import MessageParticipant, { Unknown } from "korvessa-ui/components/messages/thread/participant";
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { getMeetingUrl } from "korvessa-ui/containers/helpers/meetings/urls";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { FORUM_TYPES } from "korvessa-utilities/constants/messages";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Pick<BoardProps, "destroy" | "pin"> &
  Readonly<{
    appRouter: AppRouter;
    message: Message;
    /**
     * Depth in the thread; 0 is the message at its top, and only there can the meeting and the
     * link appear.
     */
    level: number;
    onClick?: ((event: MouseEvent) => void) | undefined;
  }>;

/**
 * The aside lies inside the header, so without this a click on the menu would also run the
 * header's `onClick`.
 */
const stay = (event: MouseEvent): void => event.stopPropagation();

/** Who has written a message of a thread, where and when. */
function ThreadHeader({ appRouter, message, level, onClick, destroy, pin }: Props) {
  // `authorId` is among the dependencies so that the author is looked up again when the id changes
  // or is removed from the same message.
  const { forum, meeting, author } = useTracker(() => {
    const found = message.forum();
    return { forum: found, meeting: found?.meeting(), author: message.authorProfile() };
  }, [message._id, message.authorId]);
  // Stands after the hook, which must run in every draw. Without its forum the header shows
  // nothing at all.
  if (!forum) return null;
  const isTop = level === 0;
  // Without a meeting both sides can be undefined and so equal, which is why `meeting` is tested
  // separately below.
  const isOnItsPage = appRouter.getPathParams()["meetingId"] === meeting?._id;
  // Only top messages of a general forum get a link: the present address with `messageId` set in
  // its query. Otherwise it is undefined, and the menu leaves out its entry for copying.
  const linkToMessage =
    isTop && forum.type === FORUM_TYPES.GENERAL
      ? appRouter.url((at) => at.updateQuery({ messageId: message._id }).value)
      : undefined;
  return (
    <>
      {isTop && meeting && !isOnItsPage && (
        <AppLink className="message_meeting-link" to={getMeetingUrl(meeting)}>
          <span className="message_meeting-track" /> In meeting: {meeting.name}
        </AppLink>
      )}
      <header className="message_header" role="none" onClick={onClick}>
        {author ? <MessageParticipant profile={author} showExtra clickable /> : <Unknown />}
        <aside className="message_aside" role="none" onClick={stay}>
          {message.isPinned && (
            <span className="pinned" title="Pinned">
              <Icon name="far fa-thumbtack" />
            </span>
          )}
          <RelativeTime date={message.createdAt} />
          <MessageControls message={message} destroy={destroy} pin={pin} linkToMessage={linkToMessage} />
        </aside>
      </header>
    </>
  );
}

export default compose(withAppRouter(), styleNames())(ThreadHeader);

/*
 * Draws the top row of a chat line: the author, and in an aside the reply button, the time and the
 * message's controls. The row keeps no state of its own; message, time and handlers come in as
 * props. A click on the reply button hands the whole message to the caller, while deleting goes
 * through the controls with the destroy handler.
 */
import MessageControls from "korvessa-ui/components/messages/thread/controls";
import MessageParticipant from "korvessa-ui/components/messages/thread/participant";
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { Icon } from "korvessa-ui/components/shared/icon";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { compose } from "korvessa-ui/util/compose/composer";
import type { MouseEvent } from "korvessa-vendor/react";

export type LineProps = Pick<BoardProps, "destroy"> &
  Readonly<{
    message: Message;
    /** The window in which the author's page opens. */
    linkTarget?: string | undefined;
    /**
     * Left out or undefined it counts as true; only an explicit false hides the button.
     */
    isHeaderReplyEnabled?: boolean | undefined;
    /**
     * Without a handler the button is still drawn, and a click on it does nothing.
     */
    onReplyExpandClick?: ((message: Message) => void) | undefined;
  }>;

/**
 * Cancels the default action of a click anywhere in the aside, such as following a link around it.
 * The click still bubbles, and the button's own handler has already run by then.
 */
const stay = (event: MouseEvent): void => event.preventDefault();

/** Who has written a line of a chat, and when. */
function ChatMessageHeader({
  message,
  sentAt,
  destroy,
  linkTarget,
  isHeaderReplyEnabled = true,
  onReplyExpandClick,
}: LineProps & Readonly<{ sentAt: Date | undefined }>) {
  return (
    <header className="message_header" role="none">
      <MessageParticipant profile={message.authorProfile()} clickable linkTarget={linkTarget} />
      <aside className="message_aside" role="none" onClick={stay}>
        {isHeaderReplyEnabled && (
          <button
            type="button"
            className="message_mini-button"
            data-cy="reply-button"
            onClick={() => onReplyExpandClick?.(message)}
          >
            <Icon name="far fa-reply" /> Reply
          </button>
        )}
        <RelativeTime date={sentAt} />
        <MessageControls message={message} destroy={destroy} />
      </aside>
    </header>
  );
}

export default compose(currentPersonAware(), styleNames())(ChatMessageHeader);

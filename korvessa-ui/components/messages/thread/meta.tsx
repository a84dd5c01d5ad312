/*
 * Draws the footer of a message and handles the like button itself, while a click on reply only
 * goes up through `onReply` to Thread, which owns the form. Whether the reader likes the message
 * is tracked from the record here, so it can change without Message being drawn again. The reply
 * count appears only at level 0.
 */
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { show } from "korvessa-ui/actions/flashes";
import { Icon } from "korvessa-ui/components/shared/icon";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import { getLikeStatus } from "korvessa-utilities/constants/messages";
import { clsx } from "korvessa-vendor/clsx";
import { useDispatch } from "korvessa-vendor/react-redux";

type Props = Pick<BoardProps, "toggleLiked" | "personId"> &
  Readonly<{
    message: Message;
    level: number;
    allowReply?: boolean | undefined;
    onReply?: (() => void) | undefined;
  }>;

/**
 * The total includes the message that began the thread, hence the subtraction: 2 gives "1 reply"
 * and 5 gives "4 replies". A total of 1 names no number, since the caller asks only when
 * `messagesCount` says there are replies.
 */
const countReplies = (total: number): string => {
  if (total === 1) return "View comment";
  return total === 2 ? "1 reply" : `${total - 1} replies`;
};

/** The last line of a message: to answer it, to like it, and how many have answered. */
function MessageMeta({ message, level, allowReply = false, onReply, toggleLiked, personId }: Props) {
  const dispatch: AppDispatch = useDispatch();
  // These defaults stand in for undefined only. A null passes through them, which is why both
  // counts get a second fallback with `??` where they are drawn.
  const { _id: messageId, messagesCount, totalMessagesCount = 1, likedCount = 0 } = message;
  // A reader without a status for this message counts as not having liked it.
  const isLiked = useTracker(() => Boolean(message.statusFor(personId)?.liked), [messageId, personId]);
  const like = (): void => {
    // A rejected toggle ends as an alert with the reason as text, so the click leaves no unhandled
    // rejection.
    toggleLiked({ messageId }).catch((reason: unknown) => dispatch(show(String(reason), FLASH_ALERT)));
  };
  return (
    <div className="message_footer">
      {allowReply && (
        <button
          type="button"
          className={clsx("message_reply", messagesCount && "m-active")}
          onClick={onReply}
        >
          <Icon name="far fa-reply" data-cy="reply-button" /> Reply
        </button>
      )}
      <button
        type="button"
        className={clsx("message_like", isLiked && "m-active")}
        aria-pressed={isLiked}
        onClick={like}
      >
        <Icon name={`${isLiked ? "fas" : "far"} fa-thumbs-up`} data-cy="thumbs-up-button" />{" "}
        {getLikeStatus(likedCount ?? 0)}
      </button>
      {level === 0 && Boolean(messagesCount) && (
        <span className="message_replies">{countReplies(totalMessagesCount ?? 1)}</span>
      )}
    </div>
  );
}

export default currentPersonAware()(MessageMeta);

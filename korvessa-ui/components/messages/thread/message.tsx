/*
 * Draws one message in full: header, optional subject, body without the overflow cut, and the
 * footer with its buttons. It keeps no state; Thread hands in the record and the callbacks, and
 * they go on to the parts that use them. Drawing is skipped while `isSame` finds nothing visible
 * changed.
 */
import { bodyClasses } from "korvessa-ui/components/messages/thread/body-classes";
import ThreadHeader from "korvessa-ui/components/messages/thread/header";
import MessageMeta from "korvessa-ui/components/messages/thread/meta";
import type { BoardProps, Message as MessageRecord } from "korvessa-ui/components/messages/types";
import { MessageOverflow } from "korvessa-ui/components/shared/message-overflow";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { isEqual, pick } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";

type Props = Pick<BoardProps, "communityId" | "destroy" | "pin" | "toggleLiked"> &
  Readonly<{
    message: MessageRecord;
    level: number;
    allowReply?: boolean | undefined;
    onClick?: (() => void) | undefined;
    onReply: () => void;
  }>;

/** What is seen of a message. Its author and the reader's like are followed by the parts that show them. */
const SHOWN = [
  "_id",
  "subject",
  "body",
  "isPinned",
  "likedCount",
  "messagesCount",
  "totalMessagesCount",
] as const;

/**
 * The callbacks and `level` are not compared, so after a skipped drawing the footer still calls
 * the `onReply` of an earlier one. That works because Thread's handler toggles through a state
 * updater and reads nothing from its closure. A callback that captures changing values would go
 * stale here. A field newly shown from the record has to be added to `SHOWN`, or its changes will
 * not appear.
 */
const isSame = (previous: Props, next: Props): boolean =>
  previous.allowReply === next.allowReply &&
  isEqual(pick(previous.message, SHOWN), pick(next.message, SHOWN));

/** A message of a thread, in full. */
export const Message = styleNames()(
  memo(function Message({ message, level, allowReply, destroy, pin, toggleLiked, onClick, onReply }: Props) {
    return (
      <div className={bodyClasses(message.body)}>
        <ThreadHeader message={message} level={level} destroy={destroy} pin={pin} onClick={onClick} />
        {message.subject && <h3 className="message_subject">{message.subject}</h3>}
        <MessageOverflow message={message} disableOverflow />
        <MessageMeta
          message={message}
          level={level}
          allowReply={allowReply}
          toggleLiked={toggleLiked}
          onReply={onReply}
        />
      </div>
    );
  }, isSame),
);

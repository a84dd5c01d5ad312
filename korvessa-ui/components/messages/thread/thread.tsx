/*
 * Draws one message and, below it, the next level of the same discussion. Thread holds the open or
 * closed state of the reply form: Message toggles it, and sending or cancelling closes it. Replies
 * are drawn by `ThreadsListComponent`, which receives the board's properties with `level` raised
 * by one, so the nesting goes on until `maxLevel` is reached. The message is wrapped in a fragment
 * whose reference lets `useMarkSeen` notice when it comes into view.
 */
import { Message } from "korvessa-ui/components/messages/thread/message";
import type { BoardProps, Message as MessageRecord } from "korvessa-ui/components/messages/types";
import { useMarkSeen } from "korvessa-ui/components/messages/use-mark-read";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { clsx } from "korvessa-vendor/clsx";
import { Fragment, useEffect, useRef, useState } from "korvessa-vendor/react";
import type { JSXElementConstructor } from "korvessa-vendor/react";

/** What the list below a message gets. */
export type RepliesProps = BoardProps &
  Readonly<{ level: number; parentId: string; isAtFirstLevel: boolean }>;

export type ThreadProps = BoardProps &
  Readonly<{
    message: MessageRecord;
    level: number;
    /** Lists what replies to a message. */
    ThreadsListComponent: JSXElementConstructor<RepliesProps>;
  }>;

const TOP = 0;
/**
 * With 2, messages at levels 0 and 1 can be answered, and those at level 2 end the nesting.
 */
const USUAL_LEVEL = 2;

/** A message with what was answered to it, and the form in which the reader answers. */
export function Thread({ message, level, ThreadsListComponent, ...board }: ThreadProps) {
  // The defaults live only in these locals. `board` still holds what came in, so `maxLevel` is
  // handed on by name after the spread.
  const { personId, maxLevel = USUAL_LEVEL, mayWrite = true, styleName, widgetConfig } = board;
  const { communityId, destroy, pin, toggleLiked, updateReadCount, updateLastTypedAt } = board;
  // Opening the form also mounts the list of replies, even while `messagesCount` is 0.
  const [isReplying, setIsReplying] = useState(false);
  const bodyRef = useRef<HTMLTextAreaElement>(null);
  // The text area exists only once the form has been drawn, so focus has to wait for the effect.
  // In the click handler the reference would still be empty.
  useEffect(() => {
    if (isReplying) bodyRef.current?.focus();
  }, [isReplying]);

  const seenRef = useMarkSeen(message, { personId, updateReadCount });

  const { _id: messageId, forumId, messagesCount } = message;
  const isTop = level === TOP;
  // This guards the list and the form as well as the reply button. A message at the deepest level
  // shows none of them, whatever its `messagesCount` says.
  const canHaveReplies = level < maxLevel;
  const close = (): void => setIsReplying(false);
  const content = (
    <>
      <Fragment ref={seenRef}>
        <Message
          message={message}
          level={level}
          communityId={communityId}
          allowReply={Boolean(personId) && canHaveReplies && mayWrite}
          destroy={destroy}
          pin={pin}
          toggleLiked={toggleLiked}
          onReply={() => setIsReplying((isOpen) => !isOpen)}
        />
      </Fragment>
      {canHaveReplies && (Boolean(messagesCount) || isReplying) && (
        <div className="reply">
          <ThreadsListComponent
            {...board}
            maxLevel={maxLevel}
            forumId={forumId ?? undefined}
            isAtFirstLevel={isTop}
            level={level + 1}
            parentId={messageId}
          />
          {isReplying && (
            <MessagesCreate
              form={`newMessageForm-${messageId}`}
              forumId={forumId ?? undefined}
              level={level + 1}
              messageId={messageId}
              parentId={messageId}
              bodyRef={bodyRef}
              styleName={styleName}
              widgetConfig={widgetConfig}
              updateReadCount={updateReadCount}
              updateLastTypedAt={updateLastTypedAt}
              textareaPlaceholder="Write a reply"
              onMessageSent={close}
              onCancel={close}
            />
          )}
        </div>
      )}
    </>
  );
  // Only a topic gets the article box. Replies stand in the `reply` element of the message above
  // them and need no frame of their own.
  if (!isTop) return content;
  return (
    <div className={clsx("article", message.isPinned && "pinned-article")} data-cy="article">
      {content}
    </div>
  );
}

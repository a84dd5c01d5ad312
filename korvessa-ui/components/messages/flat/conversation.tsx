import { Thread } from "korvessa-ui/components/messages/flat/thread";
import { Participants } from "korvessa-ui/components/messages/flat/thread/participants";
import { countOthers, Partner } from "korvessa-ui/components/messages/flat/thread/partner";
import { ToEnd } from "korvessa-ui/components/messages/to-end";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { useFollowing } from "korvessa-ui/components/messages/use-following";
import { useMarkRead } from "korvessa-ui/components/messages/use-mark-read";
import { ListEnd } from "korvessa-ui/components/shared/lists/list-end";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { isTouched } from "korvessa-utilities/common/is-touched";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useState } from "korvessa-vendor/react";
import { flushSync } from "korvessa-vendor/react-dom";

type Props = BoardProps &
  Readonly<{
    /** What began the conversation. */
    message: Message;
    /** All of it, the oldest first. */
    messages: readonly Message[];
    /** The others who take part. */
    partners: readonly RecordIn<"people-profiles">[];
  }>;

/** So many messages are drawn at first, and so many more each time when somebody has read up to the oldest of them. */
const DRAWN = 50;

/** How many of the latest messages are drawn. On paper, where nobody can read further up, they are all. */
function useDrawn() {
  const [drawn, setDrawn] = useState(DRAWN);
  useEffect(() => {
    const drawAll = (): void => flushSync(() => setDrawn(Infinity));
    window.addEventListener("beforeprint", drawAll);
    return () => window.removeEventListener("beforeprint", drawAll);
  }, []);
  return { drawn, drawMore: () => setDrawn((count) => count + DRAWN) };
}

/** An open conversation, with its end and the form for the next message in view. */
export function Conversation({ message, messages, partners, ...board }: Props) {
  const { personId, communityId, destroy, updateReadCount, css } = board;
  const { listRef, isAtEnd, goToEnd } = useFollowing();
  const { drawn, drawMore } = useDrawn();
  useMarkRead(message, { personId, isAtEnd, updateReadCount });
  return (
    <section className="inbox_open" aria-label="Conversation">
      <header className="inbox_open-header">
        <Partner message={message} personId={personId} partners={partners} clickable showExtra />
        {partners.length > 1 && <Participants profiles={partners} />}
      </header>
      <div className="chat_body">
        <div className="chat_lines" ref={listRef} role="log" aria-label="Messages" tabIndex={0}>
          <div className={clsx("chat_lines-inner", countOthers(message, personId) < 2 && "m-two")}>
            {message.subject && <h3 className="inbox_subject">{message.subject}</h3>}
            {messages.length > drawn && <ListEnd length={drawn} onReached={drawMore} />}
            {messages.slice(-drawn).map((one) => (
              <Thread
                key={one._id}
                className={one.authorId === personId ? "m-own" : undefined}
                communityId={communityId}
                message={one}
                level={1}
                destroy={destroy}
              />
            ))}
          </div>
        </div>
        <ToEnd messages={messages} isAtEnd={isAtEnd} goToEnd={goToEnd} />
      </div>
      <MessagesCreate
        form={`newMessageForm-${message._id}`}
        forumId={message.forumId ?? undefined}
        parentId={message._id}
        isPrivate
        onMessageSent={goToEnd}
        css={css}
        useShortForm
        showAvatar={false}
        autoFocus={!isTouched()}
      />
    </section>
  );
}

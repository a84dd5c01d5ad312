/*
 * Draws a list of messages as threads and closes the circle of the nesting: each Thread is given
 * the container of this same list to draw its replies with. Passing it as a property spares Thread
 * an import of it.
 */
import { Thread } from "korvessa-ui/components/messages/thread/thread";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Threads as ThreadsOfLevel } from "korvessa-ui/containers/messages/threaded/threads";
import { DEFAULT_REPLY_SIZE } from "korvessa-utilities/constants/messages";
import { useState } from "korvessa-vendor/react";

type Props = BoardProps & Readonly<{ level: number; messages: readonly Message[] }>;

/**
 * Topics are level 0, so this is the level of their direct replies. Topics and deeper replies are
 * never shortened.
 */
const FIRST_LEVEL = 1;

/** The messages of one level. Of the replies to a topic it shows the last ones until more are asked for. */
export function Threads({ messages, level, ...board }: Props) {
  const [wanted, setWanted] = useState(DEFAULT_REPLY_SIZE);
  // With 12 replies and 5 wanted, 7 are hidden and the slice starts at index 7. The messages must
  // therefore come oldest first.
  const hidden = level === FIRST_LEVEL ? Math.max(messages.length - wanted, 0) : 0;
  const showMore = (): void => setWanted(Math.min(wanted + DEFAULT_REPLY_SIZE, messages.length));
  return (
    <>
      {hidden > 0 && (
        <a className="show-more" {...BUTTON_ROLE} onClick={showMore}>
          <Icon name="far fa-reply fa-rotate-180" /> {hidden} older {hidden === 1 ? "reply" : "replies"}
        </a>
      )}
      {messages.slice(hidden).map((message) => (
        <Thread
          {...board}
          key={message._id}
          message={message}
          level={level}
          ThreadsListComponent={ThreadsOfLevel}
        />
      ))}
    </>
  );
}

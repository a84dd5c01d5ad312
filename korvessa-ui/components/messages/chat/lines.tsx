import { Thread } from "korvessa-ui/components/messages/chat/thread";
import type { LineProps } from "korvessa-ui/components/messages/chat/thread/header";
import { ToEnd } from "korvessa-ui/components/messages/to-end";
import type { Message } from "korvessa-ui/components/messages/types";
import { useFollowing } from "korvessa-ui/components/messages/use-following";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { sortBy } from "korvessa-vendor/lodash";
import type { PropsWithChildren, ReactNode } from "korvessa-vendor/react";

type Props = Omit<LineProps, "message" | "onReplyExpandClick"> &
  Readonly<{
    messages: readonly Message[];
    isLoading?: boolean | undefined;
    PaginableManager: Manager;
    showThreadReply?: boolean | undefined;
    onThreadReplyExpandClick?: LineProps["onReplyExpandClick"];
    /** Shown until somebody has written. A reader of the screen hears the first line only if the log was there before it. */
    empty?: ReactNode;
  }>;

type ScrolledProps = PropsWithChildren<
  Readonly<{ listRef: (list: HTMLElement | null) => void; paginableRef?: PaginableRef }>
>;

const Scrolled = ({ listRef, paginableRef, children }: ScrolledProps) => (
  // A reader of the screen hears what comes.
  <div className="chat_lines" ref={paginableRef?.(listRef)} role="log" aria-label="Messages" tabIndex={0}>
    <div className="chat_lines-inner">{children}</div>
  </div>
);

/** Within so many minutes the next line of the same author belongs to the one before. */
const TOGETHER = 5 * 60_000;

function followsOn(message: Message, before: Message | undefined): boolean {
  if (!before || before.authorId !== message.authorId) return false;
  return Number(message.createdAt) - Number(before.createdAt) < TOGETHER;
}

/** The lines of a chat, the newest at the end. Whoever reads further up stays there. */
export function Lines({ messages, isLoading, PaginableManager, empty, ...line }: Props) {
  const { listRef, isAtEnd, goToEnd } = useFollowing();
  const lines = sortBy(messages, "createdAt");
  const { List, LoaderTop, LoaderBottom } = PaginableManager;
  return (
    <div className="chat_body">
      {lines.length === 0 && empty}
      <List component={Scrolled} listRef={listRef}>
        <LoaderBottom component={ButtonLoader} loading={isLoading} />
        {lines.map((message, place) => (
          <Thread
            {...line}
            key={message._id}
            className={followsOn(message, lines[place - 1]) ? "m-follows" : undefined}
            PaginableManager={PaginableManager}
            message={message}
          />
        ))}
        <LoaderTop component={ButtonLoader} loading={isLoading} />
      </List>
      <ToEnd messages={lines} isAtEnd={isAtEnd} goToEnd={goToEnd} />
    </div>
  );
}

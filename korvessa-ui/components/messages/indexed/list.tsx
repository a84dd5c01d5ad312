/*
 * Turns the topics into items and reports a click together with the id of its topic.
 */
import IndexItem from "korvessa-ui/components/messages/indexed/item";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Pick<BoardProps, "css" | "widgetConfig"> &
  Readonly<{
    /** The topics, the one that is being written included. */
    messages: readonly Message[];
    /** The open topic. */
    messageId?: string | undefined;
    /**
     * While set, it is the only one selected, whatever messageId says. It is compared by identity,
     * so the very same object has to stand in messages.
     */
    newMessage?: Message | undefined;
    onSelectThread: (event: MouseEvent, thread: Readonly<{ messageId: string }>) => void;
    isSystemPage?: boolean | undefined;
  }>;

/** The index of a board. */
export const List = ({ messages, messageId, newMessage, onSelectThread, ...rest }: Props) =>
  messages.map((message) => (
    <IndexItem
      {...rest}
      key={message._id || "new-message"}
      message={message}
      isSelected={newMessage ? message === newMessage : message._id === messageId}
      onClick={(event) => onSelectThread(event, { messageId: message._id })}
    />
  ));

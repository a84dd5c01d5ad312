import type { Message } from "korvessa-ui/components/messages/types";
import { Icon } from "korvessa-ui/components/shared/icon";
import { useState } from "korvessa-vendor/react";

type Props = Readonly<{
  /** The oldest first. */
  messages: readonly Message[];
  isAtEnd: boolean;
  goToEnd: () => void;
}>;

/** How many messages have come since the reader has left the end. */
function useUnseen(messages: readonly Message[], isAtEnd: boolean): number {
  const latest = messages.at(-1);
  const [seenAt, setSeenAt] = useState(latest?.createdAt);
  if (isAtEnd && latest?.createdAt !== seenAt) setSeenAt(latest?.createdAt);
  return isAtEnd || !seenAt
    ? 0
    : messages.filter(({ createdAt }) => Number(createdAt) > Number(seenAt)).length;
}

/** Tells whoever reads further up what has come meanwhile, and leads there. */
export function ToEnd({ messages, isAtEnd, goToEnd }: Props) {
  const unseen = useUnseen(messages, isAtEnd);
  if (isAtEnd) return null;
  return (
    <button type="button" className="chat_to-end" onClick={goToEnd}>
      <Icon name="far fa-arrow-down" />{" "}
      {unseen > 0 ? `${unseen} new ${unseen === 1 ? "message" : "messages"}` : "To the latest"}
    </button>
  );
}

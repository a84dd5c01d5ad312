import type { Actions, Message } from "korvessa-ui/components/messages/types";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useEffect } from "korvessa-vendor/react";

type Reader = Readonly<{
  personId: string | null | undefined;
  /** Whoever is further up has not seen what comes. */
  isAtEnd: boolean;
  updateReadCount: Actions["updateReadCount"];
}>;

/** Notes that the reader has read a conversation, now and whenever something new comes while they look at its end. */
export function useMarkRead(message: Message, { personId, isAtEnd, updateReadCount }: Reader): void {
  const { _id: messageId } = message;
  const unread = useTracker(() => message.unreadCountFor(personId), [messageId, personId]);
  useEffect(() => {
    if (unread === 0 || !isAtEnd) return undefined;
    const mark = (): void => {
      // It stays unread, and is marked with the next message.
      if (!document.hidden) updateReadCount({ messageId }).catch(() => {});
    };
    mark();
    document.addEventListener("visibilitychange", mark);
    return () => document.removeEventListener("visibilitychange", mark);
  }, [messageId, unread, isAtEnd, updateReadCount]);
}

import type { Actions, Message } from "korvessa-ui/components/messages/types";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useEffect } from "korvessa-vendor/react";

/** Notes that the reader has read a conversation, now and whenever something new comes while the page is looked at. */
export function useMarkRead(
  message: Message,
  personId: string | null | undefined,
  updateReadCount: Actions["updateReadCount"],
): void {
  const { _id: messageId } = message;
  const unread = useTracker(() => message.unreadCountFor(personId), [messageId, personId]);
  useEffect(() => {
    if (unread === 0) return undefined;
    const mark = (): void => {
      // It stays unread, and is marked with the next message.
      if (!document.hidden) updateReadCount({ messageId }).catch(() => {});
    };
    mark();
    document.addEventListener("visibilitychange", mark);
    return () => document.removeEventListener("visibilitychange", mark);
  }, [messageId, unread, updateReadCount]);
}

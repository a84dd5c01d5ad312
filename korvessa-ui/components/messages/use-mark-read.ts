import type { Actions, Message } from "korvessa-ui/components/messages/types";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { useEffect, useRef } from "korvessa-vendor/react";
import type { ComponentRef, Fragment } from "korvessa-vendor/react";

type Reader = Readonly<{
  personId: string | null | undefined;
  /** Whoever is further up has not seen what comes. */
  isAtEnd: boolean;
  updateReadCount: Actions["updateReadCount"];
}>;

/** Notes that the reader has read a conversation, now and whenever something new comes while they look at its end. */
export function useMarkRead(message: Message, { personId, isAtEnd, updateReadCount }: Reader): void {
  const { _id: messageId } = message;
  const unreadUntil = useTracker(
    () => (personId ? message.unreadUntilFor(personId)?.getTime() : undefined),
    [messageId, personId],
  );
  useEffect(() => {
    if (unreadUntil === undefined || !isAtEnd) return undefined;
    const readUntil = new Date(unreadUntil);
    const mark = (): void => {
      // It stays unread, and is marked with the next message.
      if (!document.hidden) updateReadCount({ messageId, readUntil }).catch(() => {});
    };
    mark();
    document.addEventListener("visibilitychange", mark);
    return () => document.removeEventListener("visibilitychange", mark);
  }, [messageId, unreadUntil, isAtEnd, updateReadCount]);
}

/** Whether a message answers the reader: of such messages they are told. */
function isAnswerTo(personId: string, { authorId, parentId, postId, isPrivate }: Message): boolean {
  if (!parentId || authorId === personId) return false;
  const own = { _id: { $in: [parentId, postId] }, authorId: personId };
  return Boolean(isPrivate) || getCollection(COLLECTIONS_NAMES.MESSAGES).find(own).count() > 0;
}

/** Notes that the reader has seen an answer to them among others. Answers the reference of the fragment that shows it. */
export function useMarkSeen(
  message: Message,
  { personId, updateReadCount }: Pick<Reader, "personId" | "updateReadCount">,
) {
  const ref = useRef<ComponentRef<typeof Fragment>>(null);
  const { _id: messageId } = message;
  const isNew = useTracker(
    () => personId && !message.statusFor(personId) && isAnswerTo(personId, message),
    [messageId, personId],
  );
  useEffect(() => {
    const fragment = ref.current;
    if (!isNew || !fragment) return undefined;
    // In a window that nobody sees it waits.
    const observer = new IntersectionObserver((entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
      observer.disconnect();
      updateReadCount({ messageId }).catch(() => {});
    });
    fragment.observeUsing(observer);
    return () => observer.disconnect();
  }, [messageId, isNew, updateReadCount]);
  return ref;
}

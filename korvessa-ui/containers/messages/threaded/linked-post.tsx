/*
 * Draws the post that a link names and scrolls it into view. `messageById` brings the message, and
 * `LinkedPost` lets it through only if it belongs to this forum and is not a reply. `InSight` is
 * mounted only then, so its effect finds an element to scroll to.
 */
import { Thread } from "korvessa-ui/components/messages/thread/thread";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { messageById } from "korvessa-ui/containers/helpers/messages/by-id";
import { Threads } from "korvessa-ui/containers/messages/threaded/threads";
import { useEffect, useRef } from "korvessa-vendor/react";

type Props = BoardProps & Readonly<{ message: Message }>;

function InSight(props: Props) {
  const ref = useRef<HTMLDivElement>(null);
  // The empty list lets this run once per mount, so a later change to the message does not pull
  // the reader back.
  useEffect(() => ref.current?.scrollIntoView(), []);
  return (
    <div ref={ref} className="board_linked">
      <Thread {...props} level={0} ThreadsListComponent={Threads} />
    </div>
  );
}

/** The post to which a link has led: before all others, however old it is, and in sight. */
export const LinkedPost = messageById()(
  ({ message, ...board }: BoardProps & Readonly<{ message?: Message | undefined }>) =>
    message && message.forumId === board.forumId && !message.parentId ? (
      <InSight {...board} message={message} />
    ) : null,
);

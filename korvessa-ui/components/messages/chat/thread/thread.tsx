/*
 * Wraps a chat line as an item of a paginated list. The item gets the message and its id, and
 * draws the line inside an article element that carries the ref. A memo check decides whether a
 * line already drawn can stay as it is.
 */
import { checkMessageMemo } from "korvessa-ui/components/messages/chat/thread/helpers";
import type { LineProps } from "korvessa-ui/components/messages/chat/thread/header";
import { Message } from "korvessa-ui/components/messages/chat/thread/message";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { clsx } from "korvessa-vendor/clsx";
import { memo } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Omit<LineProps, "onReplyExpandClick"> &
  Readonly<{
    PaginableManager: Pick<Manager, "Item">;
    showThreadReply?: boolean | undefined;
    className?: string | undefined;
    /** Opens what was answered to the line. */
    onThreadReplyExpandClick?: LineProps["onReplyExpandClick"];
  }>;

type ArticleProps = Readonly<{ className?: string; line: ReactNode; paginableRef?: PaginableRef }>;

/**
 * Handed to the item as its component. The ref has to sit on this outer element, and this file
 * passes none itself.
 */
const Article = ({ className, line, paginableRef }: ArticleProps) => (
  <div className={clsx("article m-chat m-line", className)} data-cy="article" ref={paginableRef}>
    {line}
  </div>
);

/**
 * The cheap comparisons come first, so the deep one runs only when both hold. Handlers, linkTarget
 * and showThreadReply are not compared: a change in one of them alone does not redraw a line whose
 * author is known.
 */
const isSame = (previous: Props, next: Props): boolean =>
  previous.className === next.className &&
  previous.isHeaderReplyEnabled === next.isHeaderReplyEnabled &&
  checkMessageMemo(previous, next);

/** One line in the list of a chat. Lines that come do not draw those again that are there. */
export const Thread = memo(function Thread({
  PaginableManager: { Item },
  className,
  onThreadReplyExpandClick,
  ...line
}: Props) {
  // Read from the rest props without being removed, so the spread below still passes it on.
  const { message } = line;
  return (
    <Item
      component={Article}
      name={message._id}
      item={message}
      className={className ?? ""}
      line={<Message {...line} onReplyExpandClick={onThreadReplyExpandClick} />}
    />
  );
}, isSame);

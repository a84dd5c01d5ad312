/*
 * Draws one message as a row: at level 0 the row also gets the result of mostRecentMessage, at
 * deeper levels the message itself takes that place.
 */
import { Message } from "korvessa-ui/components/messages/flat/thread/message";
import type { BoardProps, Message as MessageRecord } from "korvessa-ui/components/messages/types";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { clsx } from "korvessa-vendor/clsx";

type Props = Pick<BoardProps, "communityId" | "destroy"> &
  Readonly<{
    message: MessageRecord;
    level: number;
    className?: string | undefined;
    /** The row's link was followed. */
    onOpen?: (() => void) | undefined;
  }>;

/** One row of the flat layout. */
export function Thread({ message, level, className, ...rest }: Props) {
  // Runs at deeper levels too, since a hook cannot depend on the level.
  const latest = useTracker(() => message.mostRecentMessage(), [message._id]);
  return (
    <div className={clsx("article m-line", className)} data-cy="article">
      <Message {...rest} message={message} level={level} mostRecentMessage={level ? message : latest} />
    </div>
  );
}

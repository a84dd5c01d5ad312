/*
 * Puts one chat line together from its header and its body, once the author's profile can be
 * found. The reply handler goes to both, so either can open the answers. Props not used here pass
 * on to the header untouched.
 */
import ChatMessageHeader from "korvessa-ui/components/messages/chat/thread/header";
import type { LineProps } from "korvessa-ui/components/messages/chat/thread/header";
import { bodyClasses } from "korvessa-ui/components/messages/thread/body-classes";
import { MessageOverflow } from "korvessa-ui/components/shared/message-overflow";
import { useTracker } from "korvessa-ui/hooks/use-tracker";

type Props = LineProps & Readonly<{ showThreadReply?: boolean | undefined }>;

/** A line of a chat. It is there when its author is known. */
export function Message({ message, showThreadReply = false, onReplyExpandClick, ...header }: Props) {
  // Asks only whether there is a profile; the header reads the profile itself.
  const isKnown = useTracker(() => message.authorProfile() !== undefined, [message._id]);
  // Must stay below the hook, since React needs the same hooks on every render.
  if (!isKnown) return null;
  return (
    <div className={bodyClasses(message.body, "m-chat")}>
      <ChatMessageHeader
        {...header}
        message={message}
        sentAt={message.createdAt}
        onReplyExpandClick={onReplyExpandClick}
      />
      <MessageOverflow
        message={message}
        showThreadReply={showThreadReply}
        onReplyExpandClick={onReplyExpandClick}
      />
    </div>
  );
}

/*
 * Finds the root message of a chat, names the state of the list after it, and adds search and the
 * router. The root has to come first, since its id is part of that name. The lines themselves are
 * not fetched here.
 */
import { ChatMessages as ChatLayout } from "korvessa-ui/components/messages/chat";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { isOtherMessage, messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";

type Place = Readonly<{
  communityId?: string | null | undefined;
  forum?: RecordIn<"messages-forums"> | undefined;
}>;

/** Brings a chat its beginning, to which all lines reply, and the state of its list. */
export const chatData = compose(
  adds("withChatRoot", ({ communityId, forum }: Place): Readonly<{ messageId?: string | undefined }> => {
    // A missing forum and a forum without a root end alike: an error is logged and messageId is
    // undefined, but nothing is thrown, and the list gets the name
    // messagesWidgetTable-chat-undefined.
    const root = forum?.getChatRootMessage();
    if (!root) _console.error("Unable to find the chat root message.", { communityId, forum });
    return { messageId: root?._id };
  }),
  messagesTable({
    limit: 50,
    getName: ({ messageId }: Readonly<{ messageId?: string | undefined }>) =>
      `messagesWidgetTable-chat-${messageId}`,
    shouldResetSkip: isOtherMessage,
  }),
  searchable(),
  withAppRouter(),
);

/** The chat of a meeting. */
export const ChatMessages = chatData(ChatLayout);

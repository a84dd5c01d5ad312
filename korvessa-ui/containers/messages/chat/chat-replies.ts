/*
 * Shows the answers to one line of a chat, in pages and with the list reversed. The messageId of
 * the line becomes the parentId by which the answers are looked up, and chatRepliesData then adds
 * the table state, search and paging. It sets level and parentId itself too, so it does not depend
 * on the lookup before it.
 */
import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import { MemoizedChatReplies } from "korvessa-ui/components/messages/chat/chat-replies";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { messagesByParentId } from "korvessa-ui/containers/helpers/messages/by-parent-id";
import { isOtherMessage, messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Chat = Readonly<{ messageId?: string | undefined }>;

/** Keeps the state of a chat's lines, which are read from the end. */
export const chatRepliesData = compose(
  currentPersonAware(),
  messagesTable({
    limit: 50,
    // Each line has a state of its own: "a1" gives messagesWidgetTable-chat-reply-a1.
    getName: ({ messageId }: Chat) => `messagesWidgetTable-chat-reply-${messageId}`,
    shouldResetSkip: isOtherMessage,
  }),
  adds("withLevel", ({ messageId }: Chat) => ({ level: 1, parentId: messageId })),
  searchable(),
  paginable({ ...paginableConfigForMessagesList, hasListReversed: true }),
);

/** What was answered to a line of a chat. */
export const ChatReplies = compose(
  adds("withParent", ({ messageId }: Chat) => ({ level: 1, parentId: messageId })),
  messagesByParentId(),
  chatRepliesData,
)(MemoizedChatReplies);

import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { isOtherMessage, messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Chat = Readonly<{ messageId?: string | undefined }>;

/** Keeps the state of a chat's lines, which are read from the end. */
export const chatRepliesData = compose(
  currentPersonAware(),
  messagesTable({
    limit: 50,
    getName: ({ messageId }: Chat) => `messagesWidgetTable-chat-reply-${messageId}`,
    shouldResetSkip: isOtherMessage,
  }),
  adds("withLevel", ({ messageId }: Chat) => ({ level: 1, parentId: messageId })),
  searchable(),
  paginable({ ...paginableConfigForMessagesList, hasListReversed: true }),
);

export default chatRepliesData;

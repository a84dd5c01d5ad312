import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import messagesByChatForumId from "korvessa-ui/containers/helpers/messages/by-chat-forum-id";
import { compose } from "korvessa-ui/util/compose/composer";

/** Brings the lines of a chat by pages, beginning with the latest. An answer to an old line leaves it where it is. */
export const chatLinesData = compose(
  messagesByChatForumId({ getOverrideTerms: () => ({ sortBy: [{ field: "createdAt", order: -1 }] }) }),
  paginable({ ...paginableConfigForMessagesList, hasListReversed: true }),
);

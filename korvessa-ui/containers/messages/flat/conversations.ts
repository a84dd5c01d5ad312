import { Conversations as ConversationsView } from "korvessa-ui/components/messages/flat/conversations";
import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import messagesByFlatForumId from "korvessa-ui/containers/helpers/messages/by-flat-forum-id";
import { compose } from "korvessa-ui/util/compose/composer";

/** Brings the conversations of the inbox by pages. */
export const Conversations = compose(
  messagesByFlatForumId(),
  paginable(paginableConfigForMessagesList),
)(ConversationsView);

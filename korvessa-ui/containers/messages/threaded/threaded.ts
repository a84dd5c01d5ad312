import { ThreadedMessages as ThreadedLayout } from "korvessa-ui/components/messages/threaded";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";

type Board = Readonly<{
  meetingId?: string | undefined;
  forumId?: string | undefined;
  messageId?: string | undefined;
  routing?: StoreState["routing"];
}>;

const openMessage = ({ routing }: Board): unknown => stringToObject(routing)["messageId"];

/** Keeps the state of a board of threads. It begins anew when the address names another message. */
export const threadedData = compose(
  messagesTable({
    limit: 10,
    getName: ({ meetingId, forumId, messageId }: Board) =>
      `messagesWidgetTable-${meetingId || forumId || messageId || "community"}`,
    shouldResetSkip: (props: Board, next: Board) => openMessage(props) !== openMessage(next),
  }),
  searchable(),
);

/** The discussions of a forum as threads below each other. */
export const ThreadedMessages = threadedData(ThreadedLayout);

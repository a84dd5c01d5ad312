import { Thread } from "korvessa-ui/components/messages/thread/thread";
import type { RepliesProps } from "korvessa-ui/components/messages/thread/thread";
import type { Message } from "korvessa-ui/components/messages/types";
import { Loading } from "korvessa-ui/components/shared/loading";
import { ButtonLoader } from "korvessa-ui/components/shared/tables/grouped/button-loader";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import { List } from "korvessa-ui/containers/messages/helpers/list";
import type { JSXElementConstructor } from "korvessa-vendor/react";
import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import { messagesByParentId } from "korvessa-ui/containers/helpers/messages/by-parent-id";
import { messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { compose } from "korvessa-ui/util/compose/composer";

/** Brings what replies to a message of the open thread. All such lists share their state. */
export const repliesData = compose(
  messagesTable({ limit: 10, getName: () => "messagesWidgetTable-indexedListThread  " }),
  searchable(),
  messagesByParentId(),
  paginable(paginableConfigForMessagesList),
);

type Props = RepliesProps &
  Readonly<{
    messages: readonly Message[];
    isLoading?: boolean | undefined;
    PaginableManager: Manager;
  }>;

/** What replies to a message of the open thread, the latest first, with what replies to that. */
function Replies({ messages, isLoading, PaginableManager, ...board }: Props) {
  if (messages.length === 0) return isLoading ? <Loading /> : null;
  const { List: Listed, LoaderTop, LoaderBottom } = PaginableManager;
  // What replies to a reply has come with it. The pages are those of the list around it.
  const hasPages = board.level < 2;
  return (
    <Listed component={List}>
      {hasPages && <LoaderTop key="loader-top" component={ButtonLoader} loading={isLoading} />}
      {messages.map((message) => (
        <Thread {...board} key={message._id} message={message} ThreadsListComponent={Threads} />
      ))}
      {hasPages && <LoaderBottom key="loader-bottom" component={ButtonLoader} loading={isLoading} />}
    </Listed>
  );
}

export const Threads: JSXElementConstructor<RepliesProps> = repliesData(Replies);

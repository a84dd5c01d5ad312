import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import messagesByParentId from "korvessa-ui/containers/helpers/messages/by-parent-id";
import { messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { compose } from "korvessa-ui/util/compose/composer";

/** Brings what replies to a message of the open thread. All such lists share their state. */
export const repliesData = compose(
  messagesTable({ limit: 10, getName: () => "messagesWidgetTable-indexedListThread  " }),
  searchable(),
  messagesByParentId(),
  paginable(paginableConfigForMessagesList),
);

export default repliesData;

import { FlatMessages as FlatLayout } from "korvessa-ui/components/messages/flat";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { isOtherMessage, messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { compose } from "korvessa-ui/util/compose/composer";

/** Keeps the state of an inbox. All inboxes share it. */
export const flatData = compose(
  messagesTable({
    limit: 10,
    getName: () => "messagesWidgetTable-inbox",
    shouldResetSkip: isOtherMessage,
  }),
  searchable(),
);

/** The inbox of a member. */
export const FlatMessages = flatData(FlatLayout);

import { Topics as TopicsView } from "korvessa-ui/components/messages/indexed/topics";
import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { messagesByCommunity } from "korvessa-ui/containers/helpers/messages/by-community";
import { messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the topics of all discussions by pages. */
export const Topics = compose(
  communityAware(),
  messagesTable({ limit: 10, getName: () => "messagesWidgetTable-index" }),
  searchable(),
  countsBySearchData({ collection: COLLECTIONS_NAMES.MESSAGES, filterType: "community" }),
  messagesByCommunity(),
  paginable(paginableConfigForMessagesList),
)(TopicsView);

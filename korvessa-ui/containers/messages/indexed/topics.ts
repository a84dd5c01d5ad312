/*
 * Feeds the index of discussions through a chain of layers, from the state of the table to the
 * pages. Props run from the first layer to the last: the table has to give its sortBy before the
 * chosen order can replace it, and the messages are fetched after that.
 */
import { Topics as TopicsView } from "korvessa-ui/components/messages/indexed/topics";
import { paginableConfigForMessagesList } from "korvessa-ui/components/paginable/helpers";
import type { TableEntry } from "korvessa-ui/composers/redux-table/actions";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { messagesByCommunity } from "korvessa-ui/containers/helpers/messages/by-community";
import { messagesTable } from "korvessa-ui/containers/messages/helpers/table";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Only an array with something in it replaces sortBy. With [{ field: "createdAt", order: 1 }] that
 * becomes the order; with [] or undefined the table keeps isPinned, then lastActivityAt.
 */
type Ordered = Readonly<{ sortBy?: TableEntry["sortBy"]; order?: unknown }>;

/** The order in which the page's administrators want the topics counts more than the usual one. */
const inChosenOrder = adds("inChosenOrder", ({ sortBy, order }: Ordered) => ({
  sortBy: Array.isArray(order) && order.length > 0 ? order : sortBy,
}));

/** Brings the topics of all discussions by pages. */
export const topicsData = compose(
  communityAware(),
  messagesTable({ limit: 10, getName: () => "messagesWidgetTable-index" }),
  inChosenOrder,
  searchable(),
  countsBySearchData({ collection: COLLECTIONS_NAMES.MESSAGES, filterType: "community" }),
  messagesByCommunity(),
  paginable(paginableConfigForMessagesList),
);

/** The index of a community's discussions. */
export const Topics = topicsData(TopicsView);

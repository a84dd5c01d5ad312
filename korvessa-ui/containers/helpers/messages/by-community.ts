/*
 * Searches the messages of a whole community, with pinnedFirst deciding the override terms. The
 * composer with lastTypedAt runs before the search because the search's terms read that prop; it
 * is left out of the filter id, so a new value alone does not make another filter.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import { pinnedFirst } from "korvessa-ui/containers/helpers/messages/sorting";
import { withLastTypedAt } from "korvessa-ui/containers/helpers/messages/with-last-typed-at";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

type Given = Readonly<{ communityId?: string | null | undefined; parentId?: string; lastTypedAt?: unknown }>;

/**
 * A parentId may be given but is not passed on, so replies are not asked for separately here.
 */
export const getDefaultTerms = (props: Given): object => pick(props, ["communityId", "lastTypedAt"]);

/** Brings what members have written to all, wherever in the community. */
export const messagesByCommunity = () =>
  compose(
    withLastTypedAt,
    bySearchData({
      collection: COLLECTIONS_NAMES.MESSAGES,
      propName: "messages",
      publicationName: "messages/messages#byCurrentCommunity",
      searchCollection: COLLECTIONS_NAMES.MESSAGES_SEARCH,
      defaultFilterType: "community",
      shouldBlock: false,
      unsubscribeOnChangeFilter: true,
      getDefaultTerms,
      getOverrideTerms: pinnedFirst,
      termsToOmitForFilterId: ["lastTypedAt"],
    })(),
  );

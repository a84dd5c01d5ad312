/*
 * Lists launched, visible events for the reader to pick from, with search, sorting and paging. The
 * account and the path come from the store, the path decides whether past events are listed too,
 * and the resulting props filter both the count and the records before the view draws them.
 */
import { paginableConfigForAlphabeticList } from "korvessa-ui/components/paginable/helpers";
import searchable from "korvessa-ui/components/shared/tables/searchable";
import { EventPickerWidget } from "korvessa-ui/components/widgets/event-picker";
import { paginable } from "korvessa-ui/composers/paginable/paginable";
import reduxTable from "korvessa-ui/composers/redux-table";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import { communitiesBySearchData } from "korvessa-ui/containers/helpers/communities/by-search-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import countsBySearchData from "korvessa-ui/containers/helpers/counts/by-search-data";
import { knownCounts } from "korvessa-ui/containers/widgets/shared/known-counts";
import { whenFound } from "korvessa-ui/containers/widgets/shared/when-found";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useMemo } from "korvessa-vendor/react";

/**
 * Names the props that serve as filters. The count and the list both take this one array, so the
 * total speaks of the same events as the rows; a filter added for one alone would make them
 * disagree.
 */
const FILTERS = ["accountId", "type", "visibleOnContainer", "hasLaunched", "findWithinRange"] as const;

/** The days from today on: what takes place on one of them is not over. */
const fromToday = () => ({
  startsAtField: "startsAt",
  endsAtField: "endsAt",
  startsAtDate: moment().startOf("day").toDate(),
  endsAtDate: moment().startOf("day").add(100, "years").toDate(),
});

/** Everywhere but on the page of all events only those are listed that are not over. */
const withOffer = adds("withOffer", ({ path }: Readonly<{ path: string }>) => {
  // Any path that contains the address of the events page counts as that page, deeper ones
  // included.
  const isUpcoming = !path.includes(getUrl("EVENTS"));
  // Each call of fromToday makes new Date objects. The memo keeps one range between draws, so the
  // filter does not look changed every time; it is made anew when isUpcoming flips.
  const findWithinRange = useMemo(() => (isUpcoming ? fromToday() : undefined), [isUpcoming]);
  return {
    isUpcoming,
    findWithinRange,
    type: COMMUNITY_TYPES.EVENT.value,
    visibleOnContainer: true,
    hasLaunched: true,
  };
});

/**
 * The order matters: withOffer reads the path that the store connection brings, and the count and
 * the list read the accountId and what withOffer adds.
 */
export default compose(
  widget("EventPicker"),
  reduxTable({
    getName: () => "eventPickerTable",
    // Starts with 20 rows, the earliest start first.
    getDefaults: () => ({ limit: 20, sortBy: [{ field: "startsAt", order: SORT_ORDER.ASCENDING }] }),
  }),
  searchable(),
  withReduxConnect(({ auth, routing }: StoreState) => ({
    accountId: auth.get("accountId"),
    userId: auth.get("userId"),
    path: routing.locationBeforeTransitions?.pathname ?? "",
  })),
  withOffer,
  countsBySearchData({ collection: COLLECTIONS_NAMES.COMMUNITIES, filterProps: FILTERS }),
  knownCounts,
  communitiesBySearchData({ communityRequired: false })({ filterProps: FILTERS }),
  whenFound<RecordIn<"communities">, "communities">("communities"),
  paginable(paginableConfigForAlphabeticList({ itemsPropName: "communities" })),
)(EventPickerWidget);

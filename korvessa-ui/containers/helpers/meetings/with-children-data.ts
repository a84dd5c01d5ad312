/*
 * Chains two counts and one search, all narrowed by the same parentId. The counts go to props of
 * their own, so a page can compare them: a meetingsCount of 0 beside a
 * meetingsCountIgnoringSearchBy of 5 means that the search hides all five.
 */
import { bySearchData as countsBySearchData } from "korvessa-ui/containers/helpers/counts";
import meetingsBySearch from "korvessa-ui/containers/helpers/meetings/by-search-data";
import { compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, MEETINGS_SEARCH } = COLLECTIONS_NAMES;

/** Brings the meetings inside another one, and how many there are with and without the list's search. */
export const withChildrenData = compose(
  countsBySearchData({ collection: MEETINGS, totalPropName: "meetingsCount", filterProps: ["parentId"] }),
  countsBySearchData({
    collection: MEETINGS,
    totalPropName: "meetingsCountIgnoringSearchBy",
    filterProps: ["parentId"],
    ignoreSearchBy: true,
    reactiveCounts: false,
  }),
  meetingsBySearch({ searchCollection: MEETINGS_SEARCH, unsubscribeOnChangeFilter: false })({
    filterProps: ["parentId"],
  }),
);

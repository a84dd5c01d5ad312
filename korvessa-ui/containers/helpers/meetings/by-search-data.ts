/*
 * Sets up the general `bySearchData` for meetings. `isAdmin` decides two things together: which
 * publication is asked, and from which collection the results are read unless the caller names
 * one. Both choices belong together and should be changed together.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/**
 * Only the place of the search results varies between these two; `collection` is `MEETINGS` in
 * either case. The caller's other options are spread first, so the settings written after them
 * win.
 */
const { MEETINGS, MEETINGS_SEARCH } = COLLECTIONS_NAMES;

/** Brings the meetings that a list shows. */
const meetingsBySearch = <
  const Prop extends string = "meetings",
  const Filters extends string = never,
  More extends object = object,
  Needed extends object = object,
>({
  propName,
  searchCollection = isAdmin ? MEETINGS_SEARCH : MEETINGS,
  unsubscribeOnChangeFilter = true,
  ...options
}: SearchOptions<typeof MEETINGS, Prop, Filters, More, Needed> = {}) =>
  bySearchData({
    ...options,
    collection: MEETINGS,
    propName: propNameOr(propName, "meetings"),
    publicationName: isAdmin ? "meetings/meetings#bySearch" : "meetings/meetings#appBySearch",
    searchCollection,
    shouldBlock: false,
    unsubscribeOnChangeFilter,
  });

export default meetingsBySearch;

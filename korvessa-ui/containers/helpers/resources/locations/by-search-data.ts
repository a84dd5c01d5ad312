/*
 * Fixes what a search for locations needs, such as the publication and both collections, and
 * leaves the rest to the screen's options. Those are spread first, so the values set here win over
 * options of the same name. The private-meeting variant goes through the same composer but sets
 * `getDefaultTerms` itself, so one passed by its caller has no effect.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { getLocationsRelated } from "korvessa-ui/containers/helpers/resources/locations/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { RESOURCES_LOCATIONS, RESOURCES_LOCATIONS_SEARCH } = COLLECTIONS_NAMES;

type Options<Prop, Filters, Needed> = SearchOptions<
  typeof RESOURCES_LOCATIONS,
  Prop,
  Filters,
  object,
  Needed
>;

/** Brings the locations that a list or a select shows, with what is to be found there. */
export const locationsBySearchData = <
  const Prop extends string = "locations",
  const Filters extends string = never,
  Needed extends object = object,
>({ propName, ...options }: Options<Prop, Filters, Needed> = {}) =>
  bySearchData({
    ...options,
    collection: RESOURCES_LOCATIONS,
    propName: propNameOr(propName, "locations"),
    publicationName: "resources/locations#bySearch",
    searchCollection: RESOURCES_LOCATIONS_SEARCH,
    shouldBlock: false,
    // Adds one more property beside the list: for each location found, an entry under its `_id`.
    moreResults: (locations) => ({ locationsRelated: getLocationsRelated(locations) }),
  });

/** The same among those that can be had for a private meeting. */
export const locationsBySearchDataForPrivateMeeting = <
  const Prop extends string = "locations",
  const Filters extends string = never,
  Needed extends object = object,
>(
  options: Options<Prop, Filters, Needed> = {},
) => locationsBySearchData({ ...options, getDefaultTerms: () => ({ isReservable: true }) });

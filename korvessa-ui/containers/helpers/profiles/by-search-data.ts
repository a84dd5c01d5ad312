/*
 * Makes the container for searched lists of people on top of bySearchData. The order of the spread
 * matters: settings before it are defaults that the caller can replace, even with an explicit
 * undefined, while collection, propName and publicationName come after it and stay as set here.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { PEOPLE_PROFILES, PEOPLE_PROFILES_SEARCH } = COLLECTIONS_NAMES;

/** Brings the people whom a list shows. */
const profilesBySearch = <
  const Prop extends string = "profiles",
  const Filters extends string = never,
  More extends object = object,
  Needed extends object = object,
>({ propName, ...options }: SearchOptions<typeof PEOPLE_PROFILES, Prop, Filters, More, Needed> = {}) =>
  bySearchData({
    searchCollection: PEOPLE_PROFILES_SEARCH,
    unsubscribeOnChangeFilter: true,
    excludeBlankMatchingSort: true,
    ...options,
    collection: PEOPLE_PROFILES,
    propName: propNameOr(propName, "profiles"),
    publicationName: "people/profiles#bySearch",
  });

export default profilesBySearch;

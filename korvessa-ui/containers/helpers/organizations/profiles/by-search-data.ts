/*
 * Makes the container for searched lists of organisations by handing bySearchData a fixed
 * collection and publication. The caller's options are spread first, so collection,
 * publicationName and shouldBlock cannot be overridden through them. The search collection and the
 * two flags taken out of the options can be chosen, and their defaults hold only where the caller
 * leaves them undefined.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { ORGANIZATIONS_PROFILES, ORGANIZATIONS_PROFILES_SEARCH } = COLLECTIONS_NAMES;

/** Brings the organisations that a list shows. */
export const organizationsBySearch = <
  const Prop extends string = "profiles",
  const Filters extends string = never,
  More extends object = object,
  Needed extends object = object,
>({
  propName,
  searchCollection = ORGANIZATIONS_PROFILES_SEARCH,
  unsubscribeOnChangeFilter = true,
  excludeBlankMatchingSort = true,
  ...options
}: SearchOptions<typeof ORGANIZATIONS_PROFILES, Prop, Filters, More, Needed> = {}) =>
  bySearchData({
    ...options,
    collection: ORGANIZATIONS_PROFILES,
    propName: propNameOr(propName, "profiles"),
    publicationName: "organizations/profiles#bySearch",
    searchCollection,
    shouldBlock: false,
    unsubscribeOnChangeFilter,
    excludeBlankMatchingSort,
  });

export default organizationsBySearch;

/*
 * Fixes the collection for lists of communities and leaves the rest to bySearchData. The order of
 * the spread matters: callers can change the blocking and unsubscribing defaults set before it,
 * but not the collection set after it.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES } = COLLECTIONS_NAMES;

/** Brings communities by a publication that the caller names. */
export const commonCommunitiesBySearchData = <
  const Prop extends string = "communities",
  const Filters extends string = never,
  More extends object = object,
  Needed extends object = object,
>({
  propName,
  ...options
}: SearchOptions<typeof COMMUNITIES, Prop, Filters, More, Needed> & Readonly<{ publicationName: string }>) =>
  bySearchData({
    shouldBlock: false,
    unsubscribeOnChangeFilter: true,
    ...options,
    collection: COMMUNITIES,
    propName: propNameOr(propName, "communities"),
  });

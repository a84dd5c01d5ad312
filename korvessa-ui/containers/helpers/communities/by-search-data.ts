import type { SearchOptions } from "korvessa-ui/containers/helpers/search-options";
import { commonCommunitiesBySearchData } from "korvessa-ui/containers/helpers/communities/by-search-data-common";

/** Brings the account's events that a list shows. */
export const communitiesBySearchData = <
  const Prop extends string = "communities",
  const Filters extends string = never,
  More extends object = object,
  Needed extends object = object,
>(
  options: SearchOptions<"communities", Prop, Filters, More, Needed> = {},
) => commonCommunitiesBySearchData({ ...options, publicationName: "communities/communities#bySearch" });

import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the leads that an organisation's list shows. */
export const leadsBySearch = bySearchData({
  collection: COLLECTIONS_NAMES.LEADS,
  propName: "leads",
  publicationName: "leads#bySearch",
  setIsLoading: true,
  shouldBlock: false,
});

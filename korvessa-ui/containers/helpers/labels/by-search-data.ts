/*
 * Sets up the general search container for labels, asking it neither to block the view nor to set
 * a loading flag. The result goes under "labels" unless the caller names another property, and
 * that literal name is kept in the types.
 */
import bySearchData from "korvessa-ui/containers/helpers/by-search-data";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the labels that a list or a select shows. */
const labelsBySearch = <const Prop extends string = "labels">({
  propName,
}: Readonly<{ propName?: Prop }> = {}) =>
  bySearchData({
    collection: COLLECTIONS_NAMES.LABELS,
    propName: propNameOr(propName, "labels"),
    publicationName: "labels/labels#bySearch",
    shouldBlock: false,
    setIsLoading: false,
    enableLogging: true,
  });

export default labelsBySearch;

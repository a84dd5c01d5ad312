import byIdsData from "korvessa-ui/containers/helpers/by-ids-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the files of a list of ids. */
export default byIdsData({
  collection: COLLECTIONS_NAMES.FILES,
  propName: "files",
  publicationName: "files#byIds",
  propsToWatch: ["filesIds", "ids"],
  shouldBlock: true,
});

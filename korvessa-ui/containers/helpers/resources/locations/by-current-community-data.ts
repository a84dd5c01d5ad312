import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the event's rooms and other places. */
export default byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
  propName: "locations",
  publicationName: "resources/locations#byCurrentCommunity",
});

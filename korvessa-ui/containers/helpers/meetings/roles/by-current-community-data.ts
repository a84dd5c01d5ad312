import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings what people can be in the community's meetings. */
export default byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.MEETINGS_ROLES,
  propName: "roles",
  publicationName: "meetings/roles#byCurrentCommunity",
});

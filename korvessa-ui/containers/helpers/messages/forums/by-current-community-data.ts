import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the community's forums. */
export default byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.MESSAGES_FORUMS,
  propName: "forums",
  publicationName: "messages/forums#byCurrentCommunity",
});

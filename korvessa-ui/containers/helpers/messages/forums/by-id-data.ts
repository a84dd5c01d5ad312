import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings a forum. */
export default byIdData({
  collection: COLLECTIONS_NAMES.MESSAGES_FORUMS,
  propName: "forum",
  idPropName: "forumId",
  publicationName: "messages/forums#byId",
  shouldBlock: false,
  enableLogging: true,
});

import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings one of the things that people can be in meetings. */
export default byIdData({
  collection: COLLECTIONS_NAMES.MEETINGS_ROLES,
  propName: "role",
  publicationName: "meetings/roles#byId",
});

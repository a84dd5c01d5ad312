import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings one person's place in a meeting. */
export default byIdData({
  collection: COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
  propName: "membership",
  publicationName: "meetings/memberships#byId",
  shouldBlock: true,
});

import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings one of the fields that a community has added. */
export default byIdData({
  collection: COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
  propName: "attribute",
  idPropName: "attributeId",
  publicationName: "profiles/attributes#byId",
  shouldBlock: true,
  enableLogging: true,
});

import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings a set of labels, without the labels. */
export default byIdData({
  collection: COLLECTIONS_NAMES.LABEL_SETS,
  propName: "labelSet",
  publicationName: "labels/labelSets#byId",
  idPropName: "labelSetId",
  shouldBlock: true,
  enableLogging: true,
});

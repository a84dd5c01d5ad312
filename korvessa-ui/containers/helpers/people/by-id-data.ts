import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { findPersonId, PERSON_PROPS } from "korvessa-ui/containers/helpers/people/person-id";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings a person. */
export default byIdData({
  collection: COLLECTIONS_NAMES.PEOPLE,
  propName: "person",
  publicationName: "people/people#byId",
  idPropFilter: findPersonId,
  propsToWatch: PERSON_PROPS,
  shouldBlock: true,
  enableLogging: true,
});

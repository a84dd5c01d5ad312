import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { findPersonId, PERSON_PROPS } from "korvessa-ui/containers/helpers/people/person-id";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings how a person takes part in the event. */
export default byIdData({
  collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  propName: "profile",
  publicationName: "people/profiles#byPersonId",
  idPropFilter: findPersonId,
  idAttributeName: "personId",
  propsToWatch: PERSON_PROPS,
  shouldBlock: true,
  enableLogging: true,
});

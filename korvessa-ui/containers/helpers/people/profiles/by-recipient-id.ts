import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the profile of whom a message or an invitation is for. */
export default byIdData({
  collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  propName: "recipient",
  publicationName: "people/profiles#byPersonId",
  idPropName: "personId",
  idPropFilter: ({ recipientId }: Readonly<{ recipientId?: string | null | undefined }>) => recipientId,
  idAttributeName: "personId",
  propsToWatch: ["recipientId"],
  shouldBlock: true,
});

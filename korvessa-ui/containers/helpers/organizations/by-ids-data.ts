import byIdsData from "korvessa-ui/containers/helpers/by-ids-data";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the organisations of a list of ids. */
export const organizationsByIds = <const Prop extends string = "profiles">({
  propName,
}: Readonly<{ propName?: Prop }> = {}) =>
  byIdsData({
    collection: COLLECTIONS_NAMES.ORGANIZATIONS,
    propName: propNameOr(propName, "profiles"),
    publicationName: "organizations/organizations#byIds",
    propsToWatch: ["ids"],
  });

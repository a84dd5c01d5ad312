/*
 * Makes a container that loads people by a list of ids through byIdsData. The caller may rename
 * the result; an idPropName left out is passed on as undefined, for byIdsData to settle.
 */
import byIdsData from "korvessa-ui/containers/helpers/by-ids-data";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the people of a list of ids. */
export const byIds = <const Prop extends string = "people", const IdsProp extends string = "ids">({
  propName,
  idPropName,
}: Readonly<{ propName?: Prop; idPropName?: IdsProp }> = {}) =>
  byIdsData({
    collection: COLLECTIONS_NAMES.PEOPLE,
    propName: propNameOr(propName, "people"),
    publicationName: "people/people#byIds",
    idPropName,
    shouldBlock: true,
  });

export default byIds;

/*
 * Sets up the general `byIdsData` for meetings, watching the prop `ids`; the result comes as
 * `meetings` unless the caller chooses another property name, which the type parameter `Prop`
 * carries along.
 */
import byIdsData from "korvessa-ui/containers/helpers/by-ids-data";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Brings the meetings of a list of ids. */
const meetingsByIds = <const Prop extends string = "meetings">({
  propName,
}: Readonly<{ propName?: Prop }> = {}) =>
  byIdsData({
    collection: COLLECTIONS_NAMES.MEETINGS,
    propName: propNameOr(propName, "meetings"),
    publicationName: "meetings/meetings#byIds",
    propsToWatch: ["ids"],
    shouldBlock: true,
  });

export default meetingsByIds;

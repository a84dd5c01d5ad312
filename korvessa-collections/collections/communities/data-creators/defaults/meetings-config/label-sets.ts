/*
 * Makes the label sets for meetings, which the creators of sample labels and of attributes look up
 * afterwards.
 */
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createLabelSets, {
  type NewLabelSet,
} from "korvessa-collections/collections/communities/data-creators/label-sets";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The names must match the keys of LABELS in the meeting attributes; a renamed set would lose its
 * field. Keywords starts without labels.
 */
export const defaults: readonly NewLabelSet[] = [
  { name: "Tracks", labels: [{ name: "Private", color: "#47555F", isSystem: true }] },
  { name: "Keywords" },
];

const createMeetingLabelSets: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults meetings label sets");
  createLabelSets(COLLECTIONS_NAMES.MEETINGS, defaults, communityId);
};

export default createMeetingLabelSets;

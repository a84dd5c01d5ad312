/*
 * Makes the label sets for people: the ribbons, filled from a shared table of names, and an empty
 * set for tags. The attributes for people are built from them.
 */
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createLabelSets, {
  type NewLabelSet,
} from "korvessa-collections/collections/communities/data-creators/label-sets";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { RIBBONS_NAMES } from "korvessa-utilities/constants/labels-names";
import { valuesOf } from "korvessa-utilities/constants/table";

/** The labels that only administrators give. */
export const RIBBONS = "Ribbons";

/**
 * The ribbons are marked as not removable, since their labels are used for permissions; tags have
 * no such mark.
 */
export const defaults: readonly NewLabelSet[] = [
  { name: RIBBONS, isRemovable: false, labels: valuesOf(RIBBONS_NAMES) },
  { name: "Tags" },
];

const createPeopleLabelSets: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults people label sets");
  createLabelSets(COLLECTIONS_NAMES.PEOPLE_PROFILES, defaults, communityId);
};

export default createPeopleLabelSets;

/*
 * Makes the label sets for organizations: one for the type, with its labels, and an empty one for
 * tags. The attributes are built from these sets afterwards.
 */
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createLabelSets, {
  type NewLabelSet,
} from "korvessa-collections/collections/communities/data-creators/label-sets";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The labels that say as what an organisation takes part. */
export const TYPE = "Type";

/**
 * The first set uses the shared constant, because the attributes recognise it by name to mark it
 * as used for permissions.
 */
export const defaults: readonly NewLabelSet[] = [
  { name: TYPE, labels: ["Sponsor", "Exhibitor"] },
  { name: "Tags" },
];

const createOrganizationLabelSets: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults organizations label sets");
  createLabelSets(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES, defaults, communityId);
};

export default createOrganizationLabelSets;

/*
 * Gives a new community the attributes of its organizations: name, description and links, plus one
 * field for each label set that it has for them. The set called TYPE gets stricter fields than the
 * others, because it is used for permissions. All are then sorted by their label before they are
 * created. The label sets must exist before this runs.
 */
import {
  createAttributes,
  findLabelSets,
  labelsAttribute,
  type NewAttribute,
} from "korvessa-collections/collections/communities/data-creators/attributes";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { TYPE } from "korvessa-collections/collections/communities/data-creators/defaults/organizations-config/label-sets";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import {
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { sortBy } from "korvessa-vendor/lodash";

/**
 * The order here has no effect on the known labels, as placeOf sorts them; none of these carries a
 * position.
 */
const FIXED: readonly NewAttribute[] = [
  {
    name: "name",
    type: ATTRIBUTE_TYPE_STRING,
    label: "Name",
    group: "Name",
    systemAttribute: true,
    optional: false,
    isSortable: true,
    isSearchable: true,
    isFilterable: true,
    isEditable: true,
    hideFromAppForms: true,
    hideTitleFromAppForms: true,
    hasFixedPosition: true,
  },
  {
    name: "description",
    type: ATTRIBUTE_TYPE_RICH_TEXT,
    label: "Description",
    group: "Basics",
    systemAttribute: true,
    optional: true,
    isSortable: false,
    isSearchable: true,
    isFilterable: false,
    isEditable: true,
  },
  {
    name: "links",
    type: ATTRIBUTE_TYPE_LINKS,
    label: "Links",
    optional: true,
    isSortable: false,
    isSearchable: false,
    isFilterable: false,
    isEditable: true,
  },
];

/** Sponsors and exhibitors may do different things, so organisations don't choose their type themselves. */
const TYPE_FIELDS: NewAttribute = {
  systemAttribute: true,
  isEditable: false,
  hideFromAppForms: true,
  hideTitleFromAppForms: true,
  isEnabledForCustomLabels: false,
  isUsedForPermissions: true,
  isColorCoding: true,
  isForGroupingAndSorting: true,
};

/**
 * For each set other than TYPE, such as Tags: members may add labels of their own, and the labels
 * take no part in permissions.
 */
const OTHER_FIELDS: NewAttribute = {
  systemAttribute: false,
  isEnabledForCustomLabels: true,
  isUsedForPermissions: false,
  isColorCoding: false,
};

/**
 * Compared with the label of an attribute, not with its name, so changing a label above without
 * changing it here moves that field to the end.
 */
const ORDER = ["Description", "Name", "Tags", TYPE, "Links"];

/**
 * A label that is not listed gets 5, the place after Links, which has 4; an attribute without a
 * label goes there too.
 */
const placeOf = ({ label = "" }: NewAttribute): number =>
  ORDER.includes(label) ? ORDER.indexOf(label) : ORDER.length;

const createOrganizationAttributes: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults organizations attributes");
  const collectionName = COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES;
  // Takes all sets, whatever their names, so a set added to the defaults gets a field without a
  // change here.
  const shown = findLabelSets(communityId, collectionName).map((labelSet) =>
    labelsAttribute(labelSet, {
      label: labelSet.name,
      ...(labelSet.name === TYPE ? TYPE_FIELDS : OTHER_FIELDS),
    }),
  );
  // With the default sets the result is Description, Name, Tags, Type, Links. The sort is stable,
  // so unlisted fields keep the order in which their sets were found.
  createAttributes(sortBy([...FIXED, ...shown], placeOf), { communityId, collectionName });
};

export default createOrganizationAttributes;

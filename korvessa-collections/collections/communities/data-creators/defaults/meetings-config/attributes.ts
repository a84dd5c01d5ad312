/*
 * Gives a new community the attributes that describe its meetings: a fixed list, followed by
 * fields for the label sets named in LABELS. The label sets are read from the community, so they
 * have to be made before this creator runs. LABELS is matched against the names of the sets, which
 * ties it to the defaults in the label sets of meetings.
 */
import {
  createAttributes,
  findLabelSets,
  labelsAttribute,
  type NewAttribute,
} from "korvessa-collections/collections/communities/data-creators/attributes";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import {
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * These do not depend on label sets, so a community gets them even if it has none. The positions
 * are written by hand here, not derived from the order of the list.
 */
const FIXED: readonly NewAttribute[] = [
  {
    name: "name",
    type: ATTRIBUTE_TYPE_STRING,
    label: "Name",
    group: "Name",
    position: 0,
    optional: false,
    isSortable: true,
    isSearchable: true,
    isFilterable: true,
    isEditable: true,
    systemAttribute: true,
    isUsedForPrivateItems: true,
    hideTitleFromAppForms: true,
    hasFixedPosition: true,
  },
  {
    name: "description",
    type: ATTRIBUTE_TYPE_RICH_TEXT,
    label: "Description",
    group: "Basics",
    position: 1,
    optional: true,
    isSortable: false,
    isSearchable: true,
    isFilterable: false,
    isEditable: true,
    isUsedForPrivateItems: true,
    hideTitleFromAppForms: true,
    hasFixedPosition: true,
    isCardHidden: true,
  },
  {
    name: "surveyLinks",
    type: ATTRIBUTE_TYPE_LINKS,
    label: "Survey links",
    group: "Basics",
    position: 2,
    optional: true,
    isSortable: false,
    isSearchable: false,
    isFilterable: true,
    isEditable: false,
    displayName: "Take Survey",
    isVisible: true,
  },
];

/** The fields that show the labels of a set, by the set's name. */
const LABELS: Readonly<Record<string, NewAttribute>> = {
  Tracks: {
    label: "Track",
    position: 2,
    systemAttribute: false,
    isEnabledForCustomLabels: true,
    isColorCoding: true,
    hideFromAppForms: true,
    hideTitleFromAppForms: true,
  },
  Keywords: { label: "Keywords", position: 3, systemAttribute: false, isEnabledForCustomLabels: true },
};

const createMeetingAttributes: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults meetings attributes");
  const collectionName = COLLECTIONS_NAMES.MEETINGS;
  const labelSets = findLabelSets(communityId, collectionName);
  // Follows the order of LABELS, not that of the sets found. A set whose name is not a key there
  // gets no field.
  const shown = Object.entries(LABELS).flatMap(([name, fields]) => {
    const labelSet = labelSets.find((each) => each.name === name);
    // An empty list disappears in flatMap, so a missing set simply leaves its field out: without
    // Keywords, three fixed fields and Track remain.
    return labelSet ? labelsAttribute(labelSet, fields) : [];
  });
  createAttributes([...FIXED, ...shown], { communityId, collectionName });
};

export default createMeetingAttributes;

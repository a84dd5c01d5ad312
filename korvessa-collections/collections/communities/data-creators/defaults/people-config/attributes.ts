/*
 * Gives a new community the attributes of its people: a fixed list, then one field for each label
 * set found for people profiles. The ribbons get fields that tie them to permissions, while other
 * sets are open to custom labels. Positions are numbered at the end over the joined list, and the
 * label sets must exist before this runs.
 */
import {
  createAttributes,
  findLabelSets,
  labelsAttribute,
  type NewAttribute,
} from "korvessa-collections/collections/communities/data-creators/attributes";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { RIBBONS } from "korvessa-collections/collections/communities/data-creators/defaults/people-config/label-sets";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import {
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PHONE_NUMBER_ATTRIBUTE } from "korvessa-utilities/constants/community-feature-hooks";

export { PHONE_NUMBER_ATTRIBUTE as PHONE_NUMBER };

/**
 * A plain text field that is optional, editable and open to sorting, search and filters; what
 * differs is overridden after the spread, as for the description.
 */
const text = (name: string, label: string): NewAttribute => ({
  name,
  label,
  type: ATTRIBUTE_TYPE_STRING,
  group: "Basics",
  optional: true,
  isSortable: true,
  isSearchable: true,
  isFilterable: true,
  isEditable: true,
});

/** What members tell of themselves beside their names. */
const FIXED: readonly NewAttribute[] = [
  text("title", "Job title"),
  text("companyName", "Company"),
  {
    ...text("description", "About me"),
    type: ATTRIBUTE_TYPE_RICH_TEXT,
    isSortable: false,
    isFilterable: false,
    isCardHidden: true,
  },
  {
    name: "links",
    label: "Links",
    type: ATTRIBUTE_TYPE_LINKS,
    group: "Basics",
    optional: true,
    isEditable: true,
  },
  PHONE_NUMBER_ATTRIBUTE,
];

/** Ribbons decide what somebody may do, so nobody chooses their own. */
const RIBBON_FIELDS: NewAttribute = {
  isRibbons: true,
  isUsedForPermissions: true,
  isEditable: false,
  isEnabledForCustomLabels: false,
};

const createPeopleAttributes: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults people attributes");
  const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
  // The ribbons are found by the name of their set, so the constant is shared with the label sets.
  const shown = findLabelSets(communityId, collectionName).map((labelSet) =>
    labelsAttribute(labelSet, {
      label: labelSet.name,
      ...(labelSet.name === RIBBONS ? RIBBON_FIELDS : { isEnabledForCustomLabels: true }),
    }),
  );
  // The index overrides a position that an attribute brings along. The five fixed fields get 0 to
  // 4 and the label sets go on from 5, so reordering the list is enough to move a field.
  const inOrder = [...FIXED, ...shown].map((attribute, position) => ({ ...attribute, position }));
  createAttributes(inOrder, { communityId, collectionName });
};

export default createPeopleAttributes;

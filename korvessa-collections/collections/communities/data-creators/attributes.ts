import { getCollection } from "korvessa-platform/collection/registry";
import type LabelSet from "korvessa-collections/models/labels/label-set";
import type { Attribute } from "korvessa-schema/models/profiles/attribute";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A field of people, organisations or meetings, before it belongs to a community. */
export type NewAttribute = Readonly<Partial<Omit<Attribute, "communityId" | "collectionName">>>;

export const findLabelSets = (communityId: string, collectionName: string): LabelSet[] =>
  getCollection(COLLECTIONS_NAMES.LABEL_SETS).find({ communityId, collectionName }).fetch();

/** A field whose values are the labels of a set. */
export const labelsAttribute = (labelSet: LabelSet, fields: NewAttribute): NewAttribute => ({
  type: ATTRIBUTE_TYPE_LABELS,
  group: "Basics",
  optional: true,
  isSortable: false,
  isSearchable: true,
  isFilterable: true,
  isEditable: true,
  allowMultiple: true,
  ...fields,
  labelSetId: labelSet._id,
  suggestedLabelsIds: labelSet.getLabels().map(({ _id }) => _id),
});

/** Stores a new community's own fields, in this order. */
export function createAttributes(
  attributes: readonly NewAttribute[],
  owner: Readonly<{ communityId: string; collectionName: string }>,
): void {
  for (const attribute of attributes)
    getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).insert(
      { ...attribute, ...owner },
      { canCreateSyncJob: false, skipUniqueNameLogic: true },
    );
}

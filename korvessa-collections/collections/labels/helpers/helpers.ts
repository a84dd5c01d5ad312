/*
 * Joins label sets with the profile attributes that point at them through labelSetId, and returns
 * plain copies holding the fields of the set plus what a selector picks from the attribute. The
 * narrower functions only supply a selector that picks one flag. Attributes are either handed in
 * or fetched with one query for all sets together, so the number of queries does not grow with the
 * number of sets.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { StoredDocument } from "korvessa-collections/collections/helpers/stored";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import type { LabelSet } from "korvessa-schema/models/labels/label-set";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Given = Readonly<{
  labelSets?: readonly StoredDocument<LabelSet>[] | undefined;
  /** Without them the attributes of the label sets are looked up. */
  attributes?: readonly Attribute[] | undefined;
}>;

/** The fields of a label set, and what its attribute says about its labels. */
type WithAttribute<Data extends object> = StoredDocument<LabelSet> & Partial<Data> & { attributeId?: string };

/** Adds to each label set what the selector picks of the attribute whose choices it holds. */
export function withAttributeData<Data extends object = Attribute>(
  given: Given & Readonly<{ attributeDataSelector?: (attribute: Attribute) => Data }>,
): WithAttribute<Data>[];
export function withAttributeData({
  labelSets = [],
  attributes,
  attributeDataSelector = (attribute) => attribute,
}: Given & Readonly<{ attributeDataSelector?: (attribute: Attribute) => object }>): object[] {
  if (labelSets.length === 0) return [];
  const labelSetId = { $in: labelSets.map(({ _id }) => _id) };
  const present =
    attributes ?? getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findFetch({ labelSetId });
  // When two attributes share a label set, the later one in the list wins, because a Map keeps the
  // last value set for a key.
  const bySet = new Map(present.map((attribute) => [attribute.labelSetId, attribute]));
  return labelSets.map((labelSet) => {
    const attribute = bySet.get(labelSet._id);
    // A set without an attribute is still returned, so the result keeps the length and order of
    // the input.
    if (!attribute) return { ...labelSet };
    // The order of the spreads matters: the default selector yields the whole attribute, whose own
    // _id would otherwise replace that of the set.
    return {
      ...labelSet,
      ...attributeDataSelector(attribute),
      _id: labelSet._id,
      attributeId: attribute._id,
    };
  });
}

export const withColorCodingAttributeData = (given: Given): WithAttribute<{ isColorCoding: boolean }>[] =>
  withAttributeData({
    ...given,
    // A flag that is not set is left out instead of being written as false.
    attributeDataSelector: ({ isColorCoding }) => (isColorCoding ? { isColorCoding } : {}),
  });

export const withGroupingAttributeData = (
  given: Given,
): WithAttribute<{ isForGroupingAndSorting: boolean }>[] =>
  withAttributeData({
    ...given,
    attributeDataSelector: ({ isForGroupingAndSorting }) =>
      isForGroupingAndSorting ? { isForGroupingAndSorting } : {},
  });

/*
 * Stores described label sets for one collection of a community. A set is inserted before its
 * labels, since they refer to it by the id that the insertion returns, and the labels follow in
 * the order of the list. Sets without labels are stored empty.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { LABELS_COLORS } from "korvessa-utilities/constants/labels-names";

type NewLabel = Readonly<{ name: string; color?: string | undefined; isSystem?: boolean }>;

export type NewLabelSet = Readonly<{
  name: string;
  isRemovable?: boolean;
  /** A label that is only named has the colour that its name has everywhere. */
  labels?: readonly (string | NewLabel)[];
}>;

/** Stores label sets with their labels. */
export default function createLabelSets(
  collectionName: string,
  labelSets: readonly NewLabelSet[],
  communityId: string,
): void {
  logObjectCreation("default labelSets", { collectionName, communityId });
  const owned = { collectionName, communityId };
  for (const { name, isRemovable, labels = [] } of labelSets) {
    const labelSetId = getCollection(COLLECTIONS_NAMES.LABEL_SETS).insert({ ...owned, name, isRemovable });
    for (const label of labels) {
      // The name "Vegan" alone becomes that name with the colour listed under it, or with none if
      // the list lacks it. A label given as an object keeps its own colour, even when that is
      // undefined.
      const described: NewLabel =
        typeof label === "string" ? { name: label, color: LABELS_COLORS[label] } : label;
      const { name: labelName, color, isSystem } = described;
      getCollection(COLLECTIONS_NAMES.LABELS).insert({
        ...owned,
        labelSetId,
        isSystem,
        name: labelName,
        color,
      });
    }
  }
}

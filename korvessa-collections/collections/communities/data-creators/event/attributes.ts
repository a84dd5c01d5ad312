/*
 * Copies the fields that a base event has defined, with the labels they choose from, into a new
 * community. For each attribute the label set is copied first, then its labels, then the
 * attribute, as the later copies need the ids of the earlier ones. The pairs of old and new ids
 * travel through the creators' context: a step starts from the maps it was given, adds its own
 * pairs and returns the result for whatever runs after it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createMeetingLabelSets from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/label-sets";
import createSampleMeetingLabels from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/labels";
import createMeetingRoles from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/roles";
import {
  baseOf,
  type CopiedIds,
  copyOf,
  ownedBy,
} from "korvessa-collections/collections/communities/data-creators/helpers";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABELS, LABEL_SETS, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

/**
 * The map leads from the id of an original label to that of its copy. It is empty when no set was
 * copied, and labelSetId is then undefined.
 */
type Choices = Readonly<{ labelSetId?: string; labels: CopiedIds }>;

/** Copies a set with its labels. A set that is gone leaves nothing to copy. */
function copyLabelSet(_id: unknown, communityId: string): Choices {
  const selector = { _id, removedAt: null };
  // Without an id no query is made, and labelSet is undefined just as for a set that was removed.
  const [labelSet] = _id ? getCollection(LABEL_SETS).table.find({ selector }) : [];
  if (!labelSet) return { labels: {} };
  const labelSetId = getCollection(LABEL_SETS).insert(copyOf(labelSet, { communityId }));
  const labels = getCollection(LABELS);
  const originals = labels.table.find({ selector: { labelSetId: labelSet._id, removedAt: null } });
  const copies = originals.map((label) => [
    label._id,
    labels.insert(copyOf(label, { communityId, labelSetId }), { ignoreOrdering: true }),
  ]);
  // Originals "a" and "b", copied as "x" and "y", give { a: "x", b: "y" }.
  return { labelSetId, labels: Object.fromEntries(copies) };
}

/** Copies a field or question with the labels among which people choose. */
export function copyAttribute(
  attribute: Document,
  owner: Readonly<Fields & { communityId: string }>,
): Readonly<{ _id: string; labels: CopiedIds }> {
  const { labelSetId, labels } = copyLabelSet(attribute["labelSetId"], owner.communityId);
  // Suggestions must point to the copied labels. An id without a copy, such as that of a removed
  // label, is dropped: ["a", "gone"] with { a: "x" } gives ["x"].
  const suggestedLabelsIds = labelSetId
    ? textsIn(attribute["suggestedLabelsIds"]).flatMap((id) => labels[id] ?? [])
    : undefined;
  const _id = getCollection(PROFILES_ATTRIBUTES).insert(
    copyOf(attribute, { ...owner, labelSetId, suggestedLabelsIds }),
    { canCreateSyncJob: false, skipUniqueNameLogic: true, shouldSynchronize: () => false },
  );
  return { _id, labels };
}

/** Takes over the fields that an event has added to its people, organisations or meetings. */
export const attributes =
  (collectionName: string): Creator =>
  (context) => {
    const { communityId, targetLabelsIdBySourceId, attributesIdsBySourceId } = context;
    // Both maps are copied so that the context stays as it was; one that the context lacks counts
    // as empty, since spreading undefined adds nothing.
    const labels = { ...targetLabelsIdBySourceId };
    const ids = { ...attributesIdsBySourceId };
    // The outer call fixes the collection, so each creator copies only the attributes of its own
    // kind.
    for (const attribute of ownedBy(baseOf(context), PROFILES_ATTRIBUTES, { collectionName })) {
      const copy = copyAttribute(attribute, { communityId });
      Object.assign(labels, copy.labels);
      ids[attribute._id] = copy._id;
      logObjectCreation(`Copied attribute from ${attribute._id}`, copy._id);
    }
    return { targetLabelsIdBySourceId: labels, attributesIdsBySourceId: ids };
  };

/**
 * A list of one, so that it has the same type as meetingsConfig.
 */
export const peopleConfig = (collectionName: string): readonly Creator[] => [attributes(collectionName)];

export const organizationsConfig = peopleConfig;

/** Meetings rely on labels and roles that every event has. */
export const meetingsConfig = (collectionName: string): readonly Creator[] => [
  createMeetingLabelSets,
  createSampleMeetingLabels,
  createMeetingRoles,
  attributes(collectionName),
];

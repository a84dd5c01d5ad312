/*
 * Finds the ids of the labels that colour a private meeting. The way leads from the community's
 * colour-coding attribute for meetings to a label set of the same community, and from there to the
 * labels with the wanted keys. Where the attribute or the set is missing, the result is an empty
 * list. For a call this lookup may also write, as it inserts the label for calls when the set has
 * none.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  MEETING_LABELS_COLORS,
  MEETING_LABELS_NAMES,
  type MeetingLabelKey,
  MEETINGS_LABELS_KEYS,
} from "korvessa-utilities/constants/label-sets";

const { PRIVATE, TALK_NOW } = MEETINGS_LABELS_KEYS;

/** The labels by whose colours members know their private meetings and their calls; nobody chooses others. */
export function labelsOfPrivateMeeting({
  communityId,
  isTalkNow,
}: Readonly<{ communityId: string; isTalkNow: boolean }>): string[] {
  const attribute = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findOne({
    communityId,
    collectionName: COLLECTIONS_NAMES.MEETINGS,
    isColorCoding: true,
  });
  const labelSet = attribute?.labelSetId
    ? getCollection(COLLECTIONS_NAMES.LABEL_SETS).findOne({ _id: attribute.labelSetId, communityId })
    : undefined;
  if (!labelSet) return [];

  const labels = getCollection(COLLECTIONS_NAMES.LABELS);
  const labelSetId = labelSet._id;
  const idsFor = (key: MeetingLabelKey): string[] =>
    labels.find({ labelSetId, communityId, key }, { fields: { _id: 1 } }).map(({ _id }) => _id);
  const createForCalls = (): string =>
    labels.insert({
      communityId,
      isSystem: true,
      labelSetId,
      key: TALK_NOW,
      collectionName: COLLECTIONS_NAMES.MEETINGS,
      name: MEETING_LABELS_NAMES[TALK_NOW],
      color: MEETING_LABELS_COLORS[TALK_NOW],
    });
  if (!isTalkNow) return idsFor(PRIVATE);
  const forCalls = idsFor(TALK_NOW);
  // A call has both kinds, the private ones first. With one private label and none for calls, the
  // result is two ids, the second of them just inserted.
  return [...idsFor(PRIVATE), ...(forCalls.length > 0 ? forCalls : [createForCalls()])];
}

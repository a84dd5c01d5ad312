/*
 * Carries a change of labels on one record over to its counterparts in other communities. Label
 * ids cannot be copied as they are, because each community has its own labels, so ids are
 * translated set by set: the labels of a set are looked up, found or created in the matching set
 * of the target community, and the resulting ids replace the target's ids from that set. Ids from
 * the target's other sets stay.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type Label from "korvessa-collections/models/labels/label";
import {
  copyOptions,
  counterpartsOf,
  type FieldToSync,
  type Source,
} from "korvessa-collections/collections/mixins/synchronizable/sync";
import { textsIn } from "korvessa-utilities/common/operation";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEqual, pick, sortBy, uniq } from "korvessa-vendor/lodash";

type Labels = Readonly<{
  /** The collection whose records carry the labels. */
  collectionName: string;
  /**
   * Names the field on the record that holds the label ids; it is read on the source and written
   * on the counterparts.
   */
  labelsIdsField: string;
  fieldsToSync: readonly FieldToSync[];
  /** Also those that are no attribute's choices. */
  syncAllLabels?: boolean | undefined;
}>;

const idsIn = (document: Readonly<Record<string, unknown>> | undefined, field: string): string[] =>
  textsIn(document?.[field]);

/**
 * Copies labels. Each community has its own, in label sets of its own: the same label is the one of the same name in
 * the set of the same name, and is created where it is missing.
 */
export function buildLabelsSync({
  collectionName,
  labelsIdsField,
  fieldsToSync,
  syncAllLabels = false,
  ...source
}: Source & Labels): Readonly<{ syncLabels(): void }> {
  const { doc, prevDoc, options, collection } = source;
  const labels = getCollection(COLLECTIONS_NAMES.LABELS);
  const labelSets = getCollection(COLLECTIONS_NAMES.LABEL_SETS);

  // Gives the label sets of the source's community whose labels may be copied. Unless
  // `syncAllLabels` is set, a set qualifies only when a label attribute with a synchronized name
  // points to it through `labelSetId`.
  function setsToSync(): string[] {
    const sets = labelSets.table.find({ selector: { communityId: doc["communityId"], collectionName } });
    if (syncAllLabels) return sets.map(({ _id }) => _id);
    const names = fieldsToSync.filter(({ type }) => type === ATTRIBUTE_TYPE_LABELS).map(({ name }) => name);
    const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
      .find({ communityId: doc["communityId"], collectionName, type: ATTRIBUTE_TYPE_LABELS })
      .fetch();
    const synced = attributes.filter(({ name, label }) => names.includes(name ?? label ?? ""));
    return sets
      .filter(({ _id }) => synced.some(({ labelSetId }) => labelSetId === _id))
      .map(({ _id }) => _id);
  }

  // Narrows ids to the labels that belong to one set. No ids means no query.
  const labelsOf = (ids: readonly string[], labelSetId: string): Label[] =>
    ids.length > 0 ? labels.find({ _id: { $in: ids }, labelSetId }).fetch() : [];

  // Works out the target's complete new list of label ids for one set, but does not write it;
  // `syncLabels` does that.
  function copyTo(target: Document, labelSetId: string, carried: readonly Label[]): string[] {
    const communityId = String(target["communityId"]);
    const { name, key } = labelSets.findOne(labelSetId) ?? {};
    const present = idsIn(target, labelsIdsField);
    const counterpart = labelSets.findOne({ communityId, collectionName, $or: [{ key }, { name }] });
    // Where the community has no matching set, the target keeps its labels; sets themselves are
    // not created here.
    if (!counterpart) return present;
    const replaced = labelsOf(present, counterpart._id).map(({ _id }) => _id);
    const copies = carried.map((label) =>
      labels.findOrCreate({
        ...pick(label, "name", "color", "collectionName"),
        communityId,
        labelSetId: counterpart._id,
      }),
    );
    // Labels of the matching set are replaced as a whole, so a label taken off the source goes
    // here too. With present ids a, b, x, where a and b are in the set, and copies b, c, the
    // result is x, b, c.
    return uniq([...present.filter((id) => !replaced.includes(id)), ...copies]);
  }

  return {
    syncLabels() {
      const [now, before] = [idsIn(doc, labelsIdsField), idsIn(prevDoc, labelsIdsField)];
      // Both lists are sorted first, so a mere change of order copies nothing. After an insert
      // there is no `prevDoc`, and the labels the record has count as new.
      if (isEqual(sortBy(now), sortBy(before))) return;
      const counterparts = counterpartsOf(source);
      if (counterparts.length === 0) return;
      for (const labelSetId of setsToSync()) {
        const carried = labelsOf(now, labelSetId);
        // Sets whose labels did not change are left out, so differences the counterparts have
        // there are not overwritten.
        if (isEqual(carried, labelsOf(before, labelSetId))) continue;
        for (const { _id } of counterparts) {
          // The target is read again for each set, because the round before may have changed its
          // label ids. Working from the list in `counterparts` would undo that earlier update.
          const [target] = collection.table.find({ selector: { _id } });
          if (!target) continue;
          const ids = copyTo(target, labelSetId, carried);
          if (isEqual(ids, target[labelsIdsField])) continue;
          collection.update(
            _id,
            { $set: { [labelsIdsField]: ids } },
            copyOptions(options, target["communityId"]),
          );
        }
      }
    },
  };
}

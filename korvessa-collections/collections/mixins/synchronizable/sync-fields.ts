/*
 * Writes the changed plain values of a record to its counterparts, then makes sure the account's
 * container community has such a record too. The two parts are independent: the second runs even
 * when no value has changed, so an old record can still reach the container on a later write.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { getChangedFields } from "korvessa-collections/collections/mixins/helpers";
import {
  copyOptions,
  counterpartsOf,
  type FieldToSync,
  sameRecords,
  type Source,
} from "korvessa-collections/collections/mixins/synchronizable/sync";
import { synchronizationLog } from "korvessa-utilities/common/logs/synchronization";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

type Fields = Readonly<{ fieldsToSync: readonly FieldToSync[]; shouldSendToContainer: boolean }>;

/** Copies the values that have changed, and gives the account's container a record when it lacks one. */
export function syncFields({ fieldsToSync, shouldSendToContainer, ...source }: Source & Fields): void {
  // Label fields are left out because their ids are valid in one community only; `buildLabelsSync`
  // translates those.
  const names = fieldsToSync.filter(({ type }) => type !== ATTRIBUTE_TYPE_LABELS).map(({ name }) => name);
  const changed = getChangedFields({ fields: names, doc: source.doc, prevDoc: source.prevDoc });
  if (Object.keys(changed).length > 0) {
    const counterparts = counterpartsOf(source);
    for (const { _id, communityId } of counterparts)
      source.collection.update(_id, { $set: changed }, copyOptions(source.options, communityId));
    synchronizationLog("Updated docs count:", counterparts.length);
  } else synchronizationLog("No regular synchronizable fields are changed.");
  if (shouldSendToContainer) sendToContainer(source, names);
}

function sendToContainer(
  { doc, options, collection, accountIdFields }: Source,
  names: readonly string[],
): void {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  const container = communities.findOne(String(doc["communityId"]))?.getContainer();
  const same = sameRecords({ doc, accountIdFields });
  // Nothing is created without a container, for a record that does not fully say whom it is about,
  // or for one that lies in the container already.
  if (!container || !same || container._id === doc["communityId"]) return;
  // `same` is a selector, and its `_id` is a condition that excludes the source. It must come off
  // before the rest can serve as plain values of a new record.
  const { _id, ...identity } = same;
  const communityId = container._id;
  if (collection.table.count({ selector: { ...identity, communityId } }) > 0) return;
  // Identity and community are spread last, so that a synchronized field of the same name cannot
  // replace them.
  const record = { ...pick(doc, names), ...identity, communityId };
  synchronizationLog(
    "This record doesnt exists on the container and will be created",
    JSON.stringify(record),
  );
  // The options from `copyOptions` turn synchronization off for this insert; otherwise the new
  // record would start copying in its turn.
  collection.insert(record, copyOptions(options, communityId));
}

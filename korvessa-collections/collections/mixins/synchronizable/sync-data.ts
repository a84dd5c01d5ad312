/*
 * Decides what of a written record is to be copied, and runs the copying. The other communities of
 * the account are looked up first, then the fields to synchronize, which by default come from the
 * profile attributes. With both at hand, one shared `source` goes through three steps: plain
 * values, labels, and references to associated records. Each step finds the counterparts on its
 * own and skips what has not changed.
 */
import type { WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { StoredCollection } from "korvessa-collections/collections/helpers/stored";
import {
  type AssociationToSync,
  syncAssociations,
} from "korvessa-collections/collections/mixins/synchronizable/associations-sync";
import { buildLabelsSync } from "korvessa-collections/collections/mixins/synchronizable/labels-sync";
import {
  type FieldToSync,
  getCommunityIds,
} from "korvessa-collections/collections/mixins/synchronizable/sync";
import { syncFields } from "korvessa-collections/collections/mixins/synchronizable/sync-fields";
import { _console } from "korvessa-utilities/common/console";
import { synchronizationLog } from "korvessa-utilities/common/logs/synchronization";
import { ATTRIBUTE_TYPE_LABELS_FIELD } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The question put to `getFieldsToSync`: which fields matter for this collection, seen from this
 * community and the others of its account.
 */
type Scope = Readonly<{
  collectionName: string;
  communityId?: unknown;
  otherCommunitiesIds: readonly string[];
}>;

/** What is kept equal in an account, and for which records. */
export type Synchronization = Readonly<{
  /**
   * These fields together identify a record across communities. If one of them is empty on a
   * record, or the list itself is empty, no counterparts are found.
   */
  accountIdFields: readonly string[];
  getFieldsToSync?: (scope: Scope) => readonly FieldToSync[];
  /**
   * Left out, this counts as true, and a record the container lacks is created there.
   */
  shouldSendToContainer?: boolean;
  /**
   * For records whose labels are filed under another collection name than their own; without it
   * the record's own collection name is used.
   */
  getLabelCollectionName?: (document: Document) => string;
  labelsIdsField?: string;
  syncAllLabels?: boolean;
  associationsToSync?: readonly AssociationToSync[];
}>;

/** The attributes that are marked for it here, or under the same name in another community of the account. */
export function getFieldsToSyncFromAttributes({
  collectionName,
  communityId,
  otherCommunitiesIds,
}: Scope): FieldToSync[] {
  // A collection without a name arrives here with an empty one, and a record may lack its
  // community. Both end in a logged error and an empty list rather than an exception, so the write
  // itself goes on.
  if (!collectionName || !communityId) {
    const message =
      "Synchronization field! The fields collectionName and communityId is required to get attributes.";
    _console.error(message, { collectionName, communityId });
    return [];
  }
  const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
  const nameOf = ({ name, label }: Readonly<{ name?: string; label?: string }>): string =>
    name ?? label ?? "";
  const own = attributes.findFetch({ communityId, collectionName });
  const marked = { collectionName, isSynchronizable: true, communityId: { $in: otherCommunitiesIds } };
  const names = own.map(nameOf);
  // A mark made elsewhere counts only if this community has an attribute of the same name. If it
  // has "Phone" and "Notes", and another community marks "Phone" and "Birthday", only "Phone" is
  // added.
  const others = attributes.findFetch(marked).filter((attribute) => names.includes(nameOf(attribute)));
  // A name marked both here and elsewhere appears more than once, with the other community's type
  // first. Attributes with neither name nor label are dropped at the end.
  return [...others, ...own.filter(({ isSynchronizable }) => isSynchronizable)]
    .map((attribute) => ({ name: nameOf(attribute), type: attribute.type }))
    .filter(({ name }) => name !== "");
}

/** Copies what has changed in a record to those of the same person or company in the account's other communities. */
export function syncData({
  sourceDoc: doc,
  prevDoc,
  options = {},
  collection,
  collectionName,
  accountIdFields,
  getFieldsToSync = getFieldsToSyncFromAttributes,
  shouldSendToContainer = true,
  getLabelCollectionName = () => collectionName,
  labelsIdsField = ATTRIBUTE_TYPE_LABELS_FIELD,
  syncAllLabels,
  associationsToSync,
}: Synchronization &
  Readonly<{
    sourceDoc: Document;
    prevDoc?: Readonly<Fields> | undefined;
    options?: WriteOptions;
    collection: StoredCollection;
    collectionName: string;
  }>): void {
  const communityIds = getCommunityIds(doc);
  // A community without an account, or alone in it, has nobody to copy to.
  if (communityIds.length === 0) return;
  const { communityId } = doc;
  const fieldsToSync = getFieldsToSync({ collectionName, communityId, otherCommunitiesIds: communityIds });
  // This ends the whole synchronization: without fields, neither labels nor associations are
  // copied and no container record is created, even where `syncAllLabels` or `associationsToSync`
  // is given.
  if (fieldsToSync.length === 0) {
    synchronizationLog("No fields to Update, finishing synchronization...");
    return;
  }
  const source = { doc, prevDoc, options, collection, accountIdFields, communityIds };
  syncFields({ ...source, fieldsToSync, shouldSendToContainer });
  // `collectionName` here is that of the labels and may differ from the record's, while
  // `source.collection` stays the collection that is written to.
  buildLabelsSync({
    ...source,
    fieldsToSync,
    labelsIdsField,
    syncAllLabels,
    collectionName: getLabelCollectionName(doc),
  }).syncLabels();
  syncAssociations({ ...source, associations: associationsToSync });
}

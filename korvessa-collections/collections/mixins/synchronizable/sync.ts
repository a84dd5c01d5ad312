import type { WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { StoredCollection } from "korvessa-collections/collections/helpers/stored";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

/** A record that was written, and where those are that stand for the same person or company in other communities. */
export type Source = Readonly<{
  doc: Document;
  prevDoc?: Readonly<Fields> | undefined;
  options: WriteOptions;
  collection: StoredCollection;
  /** The fields by which records of different communities are known to be the same. */
  accountIdFields: readonly string[];
  /** The other communities of the account. */
  communityIds: readonly string[];
}>;

/** An attribute that the account keeps equal everywhere. */
export type FieldToSync = Readonly<{ name: string; type?: string | undefined }>;

export const getCommunityIds = ({ communityId }: Readonly<Fields>): string[] => {
  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES).table;
  const [community] = communities.find({ selector: { _id: communityId }, fields: { accountId: 1 } });
  if (!community?.["accountId"]) return [];
  const others = { accountId: community["accountId"], _id: { $ne: communityId } };
  return communities.find({ selector: others, fields: { _id: 1 } }).map(({ _id }) => _id);
};

/** Finds the same person or company elsewhere; nothing when the record does not say whom it is about. */
export function sameRecords({
  doc,
  accountIdFields,
}: Pick<Source, "doc" | "accountIdFields">): Selector | undefined {
  const identity = pick(doc, accountIdFields);
  const isKnown = accountIdFields.length > 0 && accountIdFields.every((name) => identity[name]);
  return isKnown ? { ...identity, _id: { $ne: doc._id } } : undefined;
}

export function counterpartsOf(source: Source): Document[] {
  const same = sameRecords(source);
  if (!same || source.communityIds.length === 0) return [];
  return source.collection.table.find({ selector: { ...same, communityId: { $in: source.communityIds } } });
}

/** A copy is written like the source, in its own community, and starts no further copies. */
export const copyOptions = (options: WriteOptions, communityId: unknown): WriteOptions => ({
  ...pick(options, "skipTimestamps", "noWebhooks"),
  communityId,
  shouldSynchronize: () => false,
  pushToRedis: false,
});

import { idKey, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { hasLeft, idIn, type News, noteAt } from "korvessa-importer/server/import/last-import";
import { isOther } from "korvessa-importer/server/import/words";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { get } from "korvessa-vendor/lodash";

/*
 * A record has one id of its own, by which badges and other systems know it: that of the list that has brought it, as long as
 * this has it by that one. What other lists call it, their notes know.
 */

type Found = Readonly<{ _id: string }>;

const hereWith = (id: string, { collectionName, community, isPrivate }: ImportContext): Found | undefined =>
  getCollection(collectionName).findOne({
    communityId: community._id,
    removedAt: null,
    [OUTSIDE_ID[collectionName]]: id,
    ...(collectionName === "meetings" && { isPrivate: isPrivate || { $ne: true } }),
  });

/** Another id that the list has for a record. */
export const otherIdOf = ({ _id }: Found, id: string, { source }: ImportContext): string | undefined =>
  lastImports
    .find({ recordId: _id, source })
    .fetch()
    .flatMap((note) => (note.isOff || hasLeft(note) ? [] : (idIn(note.key) ?? [])))
    .find((other) => other !== id);

/** Takes an id from a record, which goes on by another one that the list has for it, if any. */
export function leaveId(record: Found, id: string, context: ImportContext): string | undefined {
  const { collectionName, community } = context;
  const communityId = community._id;
  const field = OUTSIDE_ID[collectionName];
  const other = otherIdOf(record, id, context);
  if (get(record, field) !== id) return other;
  const isFree = other !== undefined && hereWith(other, context) === undefined;
  const modifier = isFree ? { $set: { [field]: other } } : { $unset: { [field]: "" } };
  getCollection(collectionName).update({ _id: record._id, communityId }, modifier, { communityId });
  return other;
}

/** Whether the list still has a record by its present id, or another list does. */
function isKept(present: string, { _id }: Found, { before }: News, context: ImportContext): boolean {
  const key = idKey(present);
  if (before.earlier.some((note) => note.key.endsWith(key))) return false;
  const note = noteAt(key, context);
  if (note?.recordId !== _id || note.isOff) return true;
  const call = context.sheet.find(key);
  return call ? !isOther(call.words, note.words) : !context.sheet.isWhole;
}

/** The id that a record gets by a row, if that is another one than it has. */
export function idAfter(news: News, existing: Found | undefined, context: ImportContext): Fields {
  const field = OUTSIDE_ID[context.collectionName];
  const { key } = news;
  const id = idIn(key);
  const present: unknown = get(existing, field);
  if (!id || id === present) return {};
  const owner = hereWith(id, context);
  const hasPassed = owner !== undefined && noteAt(key, context)?.recordId === owner._id;
  if (owner && hasPassed) leaveId(owner, id, context);
  // Two lists can have the same id for different people.
  const isOthers = owner !== undefined && !hasPassed;
  const keepsPresent = typeof present === "string" && existing && isKept(present, existing, news, context);
  return isOthers || keepsPresent ? {} : { [field]: id };
}

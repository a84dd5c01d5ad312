import { type LastImport, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type Profile from "korvessa-collections/models/people/profile";
import { hasSameWords, isNamedAlike } from "korvessa-importer/server/import/alike";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { recall } from "korvessa-importer/server/import/last-import";
import { idsOf } from "korvessa-importer/server/import/other-ids";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { without } from "korvessa-vendor/lodash";

/*
 * Some register twice, and cancel one of both. They are in the event once, by the first id. The others stand among the names
 * that their list has for them, with this sign: a feed tells of what has changed alone, and so not that they stay.
 */
const SIGN = "+";

const signOf = (row: Row): string => `${SIGN}${nameIn(row, "membership.externalId")}`;

const rename = (_id: string, names: readonly string[]): unknown =>
  lastImports.update(_id, { $set: { names } });

/** Whatever else a list says of an id, it is no further one of others any more. */
export function endSecondId(row: Row, context: ImportContext, ownerId?: string): void {
  const id = signOf(row);
  const { community, kind, source } = context;
  const all = lastImports.find({ communityId: community._id, kind, source, names: id }).fetch();
  for (const { _id, recordId, names = [] } of all) if (recordId !== ownerId) rename(_id, without(names, id));
}

/** Who is in the event by another id than this further one of theirs: their list may have a new address of them. */
export function findBySecondId(row: Row, context: ImportContext): Profile | undefined {
  const { community, kind, source } = context;
  const communityId = community._id;
  const known = lastImports.findOne({ communityId, kind, source, names: signOf(row) });
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const profile = known && profiles.findOne({ _id: known.recordId, communityId, removedAt: null });
  return profile && isNamedAlike(row, profile, context) ? profile : undefined;
}

/** Notes a further id of somebody whom the list has by another one. Answers whether it is theirs, and not only their address. */
export function noteSecondId(row: Row, profile: Profile, context: ImportContext): boolean {
  const { _id, names = [], ...known } = recall(profile, context);
  const isOfList = idsOf(known).includes(profile.membership.externalId ?? "");
  if (_id === undefined || !isOfList || !hasSameWords(row, profile)) return false;
  const id = signOf(row);
  endSecondId(row, context, profile._id);
  if (!names.includes(id)) rename(_id, [...names, id]);
  return true;
}

/** A further id that a list has of somebody. */
export const secondIdOf = ({ names = [] }: Pick<LastImport, "names">): string | undefined =>
  names.find((name) => name.startsWith(SIGN))?.slice(SIGN.length);

/** Leaves somebody whose id goes in the event by a further one, and answers that. */
export function goOnBySecondId(profile: Profile, context: ImportContext): string | undefined {
  const { _id: knownId, names = [] } = recall(profile, context);
  const id = secondIdOf({ names });
  if (knownId === undefined || id === undefined) return undefined;
  const { _id, communityId } = profile;
  const $set = { "membership.externalId": id };
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update({ _id, communityId }, { $set }, { communityId });
  lastImports.update(knownId, { $set: { key: `#${id}`, names: without(names, `${SIGN}${id}`) } });
  return id;
}

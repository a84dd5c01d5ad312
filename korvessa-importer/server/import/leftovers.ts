import { lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type Profile from "korvessa-collections/models/people/profile";
import { atWork } from "korvessa-importer/server/import/at-work";
import { addressOf, isUsed } from "korvessa-importer/server/import/can-become";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { findLeft, leftKey, noteAt } from "korvessa-importer/server/import/last-import";
import { workAndLog } from "korvessa-importer/server/import/row-logs";
import type { RunList } from "korvessa-importer/server/import/read-list";
import { hasSameName, namesHere } from "korvessa-importer/server/import/words";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** Whether nobody can come as somebody, or miss them: without an address, an id, a seat, and another list that has them. */
function isNobody(profile: Profile): boolean {
  const { _id, personId, communityId, membership } = profile;
  return (
    !addressOf(profile) &&
    !membership.externalId &&
    lastImports.find({ recordId: _id }).count() === 1 &&
    getCollection(MEETINGS_MEMBERSHIPS).findOne({ personId, communityId }) === undefined &&
    !isUsed(profile)
  );
}

/**
 * Speakers whose address was not known yet, and who have registered themselves meanwhile, were there twice: the list means the one
 * with the address now. These are the others, once the agenda has left them too.
 */
function findLeftovers(context: ImportContext): readonly Profile[] {
  const profiles = getCollection(PEOPLE_PROFILES);
  const communityId = context.community._id;
  const find = (_id = ""): Profile | undefined => profiles.findOne({ _id, communityId, removedAt: null });
  return findLeft(context).flatMap((note) => {
    const profile = find(note.recordId);
    const present = profile && find(noteAt(leftKey(note), context)?.recordId);
    const isSame = present && hasSameName(namesHere(present), namesHere(profile)) === true;
    return isSame && isNobody(profile) ? profile : [];
  });
}

const LEFTOVER = "They were here a second time, without an address, an id, a seat or a part";

/** Takes them out. */
export function removeLeftovers({ run, context }: Pick<RunList, "run" | "context">): void {
  for (const { _id, communityId, firstName, lastName } of context.kind === "people"
    ? findLeftovers(context)
    : [])
    workAndLog(run, { firstName, lastName }, () => {
      const removed = atWork(() => getCollection(PEOPLE_PROFILES).remove({ _id, communityId }));
      return { how: removed > 0 ? "removed" : "ignored", id: _id, notes: [LEFTOVER] };
    });
}

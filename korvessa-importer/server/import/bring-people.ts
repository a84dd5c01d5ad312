import { updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { atWork } from "korvessa-importer/server/import/at-work";
import { type Attendance, type Change, compareAttendance } from "korvessa-importer/server/import/attendance";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { keyOf, recall, remember } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { chunk, mapValues } from "korvessa-vendor/lodash";

const { MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

/** Each joins calendars and counts, which takes a while. */
const AT_ONCE = 5;

/** So often it is noted at most who is still to come: the note names everybody. */
const NOTED = 50;

/** Writes some of the changes. Those who leave make room for the others. */
export function applyChanges(
  { _id: meetingId, isPrivate }: Pick<Meeting, "_id" | "isPrivate">,
  changes: readonly Change[],
  { community, people }: ImportContext,
): void {
  const communityId = community._id;
  const memberships = getCollection(MEETINGS_MEMBERSHIPS);
  const coming: Record<string, PeopleRoles[string]> = {};
  for (const { id, personId, rolesIds, position, hasSameRoles } of changes) {
    const own = { meetingId, communityId, personId };
    if (rolesIds.length === 0) memberships.remove(own, { communityId, checkMandatory: false });
    else if (hasSameRoles) memberships.update(own, { $set: { position } }, { noHooks: true });
    else if (people.isHere(id)) coming[personId] = { rolesIds, ...(position !== undefined && { position }) };
  }
  updateMemberships(meetingId, { communityId, isPrivate, _peopleRoles: coming }, true);
}

/** How an answer tells who has come to a session that is full. */
export const ON_WAIT_LIST = "on the wait list";

/** Who of those that have come by a row has no seat yet. */
function findWaiting(
  { _id: meetingId, communityId }: Meeting,
  changes: readonly Change[],
): readonly string[] {
  const waiting = { meetingId, communityId, waitListedAt: { $ne: null } };
  const people = new Set(
    changes.length > 0
      ? getCollection(MEETINGS_MEMBERSHIPS)
          .find(waiting)
          .map(({ personId }) => personId)
      : [],
  );
  return changes.flatMap(({ personId, name, hasSameRoles }) =>
    !hasSameRoles && people.has(personId) ? name : [],
  );
}

/** Brings the people of a public meeting, however many they are, a few at a time. Answers what has changed. */
export async function bringPeople(
  row: Row,
  meeting: Meeting,
  context: ImportContext,
): Promise<Attendance | undefined> {
  const key = keyOf(row, context);
  const before = recall(meeting, key, context);
  const attendance = compareAttendance(row, meeting, before, context);
  if (!attendance) return undefined;
  const { changes, lists, coming, moves } = attendance;
  // After a stop it is known from this who has come with the file, and who is still to go.
  const open = mapValues(lists, (entries, list) => {
    const named = new Set(entries.map(([, id]) => id));
    return [...entries, ...(before.lists[list] ?? []).filter(([, id]) => !named.has(id))];
  });
  const note = (done: number): void => {
    const left = new Set(changes.slice(done).map(({ id }) => id));
    const news = {
      key,
      lists: { ...before.lists, ...open },
      coming: mapValues(coming, (ids) => ids.filter((id) => left.has(id))),
    };
    remember(meeting._id, news, recall(meeting, key, context), context);
  };
  if (changes.length > 0) note(0);
  const notedEvery = Math.ceil(changes.length / AT_ONCE / NOTED);
  for (const [index, some] of chunk(changes, AT_ONCE).entries()) {
    atWork(() =>
      atomic(() => {
        applyChanges(meeting, some, context);
        if ((index + 1) % notedEvery === 0) note((index + 1) * AT_ONCE);
      }),
    );
    await othersTurn();
  }
  const last = recall(meeting, key, context);
  remember(meeting._id, { key, lists: { ...last.lists, ...lists }, coming: {} }, last, context);
  const came = findWaiting(meeting, changes);
  return {
    ...attendance,
    moves: [...moves, ...(came.length > 0 ? [{ list: ON_WAIT_LIST, came, went: [] }] : [])],
  };
}

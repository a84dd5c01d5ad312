import type { Entry } from "korvessa-collections/collections/data-import/last-imports";
import { updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { atWork } from "korvessa-importer/server/import/at-work";
import type { ImportContext, Move } from "korvessa-importer/server/import/context";
import {
  keyOf,
  type Lists,
  type Memory,
  recall,
  remember,
} from "korvessa-importer/server/import/last-import";
import type { Member } from "korvessa-importer/server/import/people-finder";
import { compareList, type Named } from "korvessa-importer/server/import/lists";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { chunk, difference, isEqual, mapValues, sortBy, union, uniq } from "korvessa-vendor/lodash";

const { MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;

/** Each joins calendars and counts, which takes a while. */
const AT_ONCE = 5;

/** So often it is noted at most who is still to come: the note names everybody. */
const NOTED = 50;

/** Somebody's roles in a meeting after a row, and their place among the speakers. Without roles they leave it. */
type Change = Member & Readonly<{ rolesIds: string[]; hasSameRoles: boolean; position?: number }>;

export type Attendance = Readonly<{
  changes: readonly Change[];
  lists: Lists;
  /** By the names of the lists. */
  coming: Readonly<Record<string, readonly string[]>>;
  moves: readonly Move[];
  /** The lists of which somebody whom the file has brought is not on stage any more, by what was changed here. */
  takenOff: readonly string[];
}>;

const isOfPeople = (list: string): boolean => list.startsWith("people.");
const isStage = (list: string): boolean => isOfPeople(list) && list !== `people.${ROLES_KEYS.ATTENDEE}`;

type Place = Readonly<{ rolesIds: readonly string[]; position: number | undefined }>;

/** Who takes part in a meeting now, by their profiles. */
function findPresent(
  meeting: Pick<Meeting, "_id"> | undefined,
  { community }: ImportContext,
): Map<string, Place> {
  const selector = { meetingId: meeting?._id, communityId: community._id };
  const memberships = meeting ? getCollection(MEETINGS_MEMBERSHIPS).find(selector).fetch() : [];
  return new Map(
    memberships.map(({ personId = "", rolesIds = [], position }) => [
      personId,
      { rolesIds, position: position ?? undefined },
    ]),
  );
}

/**
 * The places of those whom a file puts in another order than before, or who are new among them. The order that somebody
 * has made here stays until then.
 */
function placesAfter(
  before: readonly string[],
  now: readonly string[],
  came: ReadonlySet<string>,
  lastPlace: () => number,
): ReadonlyMap<string, number> {
  const known = now.filter((id) => before.includes(id));
  const isSameOrder =
    isEqual(
      known,
      before.filter((id) => now.includes(id)),
    ) && isEqual(known, now.slice(0, known.length));
  if (!isSameOrder) return new Map(now.map((id, place) => [id, place]));
  const last = came.size > 0 ? lastPlace() : 0;
  return new Map(now.filter((id) => came.has(id)).map((id, place) => [id, last + 1 + place]));
}

/** Who comes, goes or is something else by a row; nothing where it says what is known already. */
export function compareAttendance(
  { people: named }: Row,
  meeting: Pick<Meeting, "_id" | "mandatory"> | undefined,
  memory: Memory,
  context: ImportContext,
): Attendance | undefined {
  if (Object.keys(named).length === 0) return undefined;
  const { others } = memory;
  const { community, people, isPrivate } = context;
  const communityId = community._id;
  const roles = getCollection(MEETINGS_ROLES);
  const audience = roles.findDefaultRolesIds(communityId);

  let found: ReturnType<typeof findPresent> | undefined;
  const placeOf = (id: string): Place | undefined =>
    (found ??= findPresent(meeting, context)).get(people.get(id)?.personId ?? "");
  const holds = (id: string, roleId: string): boolean => placeOf(id)?.rolesIds.includes(roleId) ?? false;

  // An address goes on meaning the same person, whatever theirs is now.
  const peopleIn = (some: readonly Pick<Memory, "lists">[], isAsked = isOfPeople): readonly Entry[] =>
    some.flatMap((each) =>
      Object.entries(each.lists).flatMap(([list, entries]) => (isAsked(list) ? entries : [])),
    );
  const all = peopleIn([...others, memory]);
  const meant = new Map(all.map(([name, id]) => [name, id]));
  // But on stage an address means its owner: anybody can have sat in the audience with it, and have another one now.
  const meantOnStage = new Map(peopleIn([...others, memory], isStage).map(([name, id]) => [name, id]));
  const brought = new Set(all.flatMap(([, id, isBrought]) => (isBrought ? id : [])));
  const keptElsewhere = new Set(isPrivate ? peopleIn(others).map(([, id]) => id) : []);
  const find = (name: string, isOnStage: boolean): Named | [] => {
    const last = people.get((isOnStage && name.includes("@") ? meantOnStage : meant).get(name) ?? "");
    // An id means whoever has it now.
    const known = (name.includes("@") ? undefined : people.find(name)) ?? last;
    const member = isOnStage ? people.findOwner(name, known) : (known ?? people.find(name));
    return member ? { name, id: member.id } : [];
  };

  const byRole = Object.entries(named).map(([key, names]) => {
    const roleId = roles.findOne({ communityId, key })?._id;
    if (!roleId) throw new ImporterError("Invalid Mapping", `Meetings have no role "${key}"`);
    const list = `people.${key}`;
    // Who was on the way when an import was stopped is still to come; who had come and left stays away.
    const known = ({ lists, coming = {} }: Pick<Memory, "lists" | "coming">): readonly Entry[] => {
      const open = new Set(coming[list]);
      return (lists[list] ?? []).filter(([, id]) => !open.has(id) || holds(id, roleId));
    };
    const before = known(memory);
    const now = names.flatMap((name) => find(name, !isPrivate && !audience.includes(roleId)));
    // In a private meeting everybody has one answer: who is there by themselves keeps theirs.
    const isHere = (id: string): boolean =>
      isPrivate ? !brought.has(id) && placeOf(id) !== undefined : holds(id, roleId);
    const change = compareList(before, others.flatMap(known), now, isHere);
    // Whose ticket has passed on keeps the seat that they had by it.
    const seated =
      !isPrivate && audience.includes(roleId) ? before.filter(([name]) => names.includes(name)) : [];
    const stays = new Set([...keptElsewhere, ...seated.map(([, id]) => id)]);
    const gone = change.gone.filter((id) => !stays.has(id));
    return { list, roleId, before, now, ...change, gone };
  });

  const next = new Map<string, { added: string[]; lost: string[] }>();
  const at = (id: string) => next.get(id) ?? { added: [], lost: [] };
  for (const { roleId, came, gone } of byRole) {
    for (const id of came) next.set(id, { ...at(id), added: [...at(id).added, roleId] });
    for (const id of gone) next.set(id, { ...at(id), lost: [...at(id).lost, roleId] });
  }
  const rolesAfter = (id: string, own: readonly string[]): readonly string[] => {
    const { added, lost } = at(id);
    if (!isPrivate) return union(difference(own, lost), added);
    const answers = byRole.flatMap(({ roleId, now }) => (now.some((each) => each.id === id) ? roleId : []));
    const left = answers.length > 0 ? difference(own, lost) : [];
    return added.length > 0 || left.length === 0 ? answers : left;
  };

  const onStage = isPrivate ? [] : byRole.filter(({ roleId }) => !audience.includes(roleId));
  const places = placesAfter(
    uniq(onStage.flatMap(({ before }) => before.map(([, id]) => id))),
    uniq(onStage.flatMap(({ now }) => now.map(({ id }) => id))),
    new Set(onStage.flatMap(({ came }) => came)),
    () =>
      Math.max(
        -1,
        ...[...(found ??= findPresent(meeting, context)).values()].map(({ position = -1 }) => position),
      ),
  );

  const changes = union([...next.keys()], [...places.keys()]).flatMap((id): Change | [] => {
    const member = people.get(id);
    const { rolesIds: own = [], position: present } = placeOf(id) ?? {};
    const wanted = rolesAfter(id, own);
    const rolesIds = [...(wanted.length === 0 && own.length > 0 && meeting?.mandatory ? audience : wanted)];
    const position = rolesIds.length > 0 ? places.get(id) : undefined;
    const hasSameRoles = isEqual(sortBy(own), sortBy(rolesIds));
    if (!member || (hasSameRoles && (position === undefined || position === present))) return [];
    return { ...member, rolesIds, hasSameRoles, ...(position !== undefined && { position }) };
  });
  const changed = new Set(changes.flatMap(({ id, hasSameRoles }) => (hasSameRoles ? [] : id)));
  const namesOf = (ids: readonly string[]): string[] => ids.flatMap((id) => people.get(id)?.name ?? []);
  const moved = new Set(changes.flatMap(({ id, hasSameRoles }) => (hasSameRoles ? id : [])));
  const moves = byRole.map(({ list, now, came, gone }) => ({
    list,
    came: [
      ...namesOf(came.filter((id) => changed.has(id))),
      ...(now.some(({ id }) => moved.has(id)) ? ["another order"] : []),
    ],
    went: namesOf(gone.filter((id) => changed.has(id))),
  }));
  const takenOff = onStage.flatMap(({ list, roleId, entries, came }) =>
    entries.some(([, id, isBrought]) => isBrought && !came.includes(id) && !holds(id, roleId)) ? list : [],
  );
  return {
    changes: sortBy(changes, ({ rolesIds }) => rolesIds.length > 0),
    lists: Object.fromEntries(byRole.map(({ list, entries }) => [list, entries])),
    coming: Object.fromEntries(byRole.map(({ list, came }) => [list, came])),
    moves: moves.filter(({ came, went }) => came.length + went.length > 0),
    takenOff,
  };
}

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
  const waiting = getCollection(MEETINGS_MEMBERSHIPS)
    .find({ meetingId, communityId, waitListedAt: { $ne: null } })
    .map(({ personId }) => personId);
  return changes.flatMap(({ personId, name, hasSameRoles }) =>
    !hasSameRoles && waiting.includes(personId) ? name : [],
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

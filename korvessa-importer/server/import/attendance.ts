import type { Entry } from "korvessa-collections/collections/data-import/last-imports";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext, Move } from "korvessa-importer/server/import/context";
import type { Lists, Memory } from "korvessa-importer/server/import/last-import";
import type { Member } from "korvessa-importer/server/import/people-finder";
import { compareList, type ListChange, type Named } from "korvessa-importer/server/import/lists";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { difference, isEqual, partition, sortBy, union, uniq } from "korvessa-vendor/lodash";

const { MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;

/** Somebody's roles in a meeting after a row, and their place among the speakers. Without roles they leave it. */
export type Change = Member & Readonly<{ rolesIds: string[]; hasSameRoles: boolean; position?: number }>;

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

/** Who takes part in a meeting now. It is read when somebody asks: most rows bring nothing new. */
class Present {
  readonly #meeting: Pick<Meeting, "_id"> | undefined;
  readonly #context: ImportContext;
  #places: ReadonlyMap<string, Place> | undefined;

  constructor(meeting: Pick<Meeting, "_id"> | undefined, context: ImportContext) {
    this.#meeting = meeting;
    this.#context = context;
  }

  /** By their persons. */
  #find(): ReadonlyMap<string, Place> {
    const selector = { meetingId: this.#meeting?._id, communityId: this.#context.community._id };
    const memberships = this.#meeting ? getCollection(MEETINGS_MEMBERSHIPS).find(selector).fetch() : [];
    return new Map(
      memberships.map(({ personId = "", rolesIds = [], position }) => [
        personId,
        { rolesIds, position: position ?? undefined },
      ]),
    );
  }

  of(id: string): Place | undefined {
    return (this.#places ??= this.#find()).get(this.#context.people.get(id)?.personId ?? "");
  }

  holds(id: string, roleId: string): boolean {
    return this.of(id)?.rolesIds.includes(roleId) ?? false;
  }

  lastPosition(): number {
    const places = [...(this.#places ??= this.#find()).values()];
    return Math.max(-1, ...places.map(({ position = -1 }) => position));
  }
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

/** Whom the lists have named until now. */
const peopleIn = (some: readonly Pick<Memory, "lists">[], isAsked = isOfPeople): readonly Entry[] =>
  some.flatMap((each) =>
    Object.entries(each.lists).flatMap(([list, entries]) => (isAsked(list) ? entries : [])),
  );

/** Finds whom a name in a row means, on stage or not. */
function nameFinder(memory: Memory, { people }: ImportContext) {
  const said = [...memory.others, memory];
  // An address goes on meaning the same person, whatever theirs is now.
  const meant = new Map(peopleIn(said).map(([name, id]) => [name, id]));
  // But on stage an address means its owner: anybody can have sat in the audience with it, and have another one now.
  const meantOnStage = new Map(peopleIn(said, isStage).map(([name, id]) => [name, id]));
  return (name: string, isOnStage: boolean): Named | [] => {
    const last = people.get((isOnStage && name.includes("@") ? meantOnStage : meant).get(name) ?? "");
    // An id means whoever has it now.
    const known = (name.includes("@") ? undefined : people.find(name)) ?? last;
    const member = isOnStage ? people.findOwner(name, known) : (known ?? people.find(name));
    return member ? { name, id: member.id } : [];
  };
}

/** Who comes into a role by a row, and who goes from it. */
type RoleChange = ListChange &
  Readonly<{ list: string; roleId: string; before: readonly Entry[]; now: readonly Named[] }>;

/** Compares whom a row names in a role with those who have it. */
function roleComparer(
  present: Present,
  audience: readonly string[],
  memory: Memory,
  context: ImportContext,
): (named: readonly [key: string, names: readonly string[]]) => RoleChange {
  const { community, isPrivate } = context;
  const { others } = memory;
  const find = nameFinder(memory, context);
  const brought = new Set(
    peopleIn([...others, memory]).flatMap(([, id, isBrought]) => (isBrought ? id : [])),
  );
  const keptElsewhere = isPrivate ? peopleIn(others).map(([, id]) => id) : [];
  return ([key, names]) => {
    const roleId = getCollection(MEETINGS_ROLES).findOne({ communityId: community._id, key })?._id;
    if (!roleId) throw new ImporterError("Invalid Mapping", `Meetings have no role "${key}"`);
    const list = `people.${key}`;
    const isSeat = !isPrivate && audience.includes(roleId);
    // Who was on the way when an import was stopped is still to come; who had come and left stays away.
    const known = ({ lists, coming = {} }: Pick<Memory, "lists" | "coming">): readonly Entry[] => {
      const open = new Set(coming[list]);
      return (lists[list] ?? []).filter(([, id]) => !open.has(id) || present.holds(id, roleId));
    };
    const before = known(memory);
    const now = names.flatMap((name) => find(name, !isPrivate && !isSeat));
    // In a private meeting everybody has one answer: who is there by themselves keeps theirs.
    const isHere = (id: string): boolean =>
      isPrivate ? !brought.has(id) && present.of(id) !== undefined : present.holds(id, roleId);
    const change = compareList(before, others.flatMap(known), now, isHere);
    // Whose ticket has passed on keeps the seat that they had by it.
    const seated = isSeat ? before.filter(([name]) => names.includes(name)) : [];
    const stays = new Set([...keptElsewhere, ...seated.map(([, id]) => id)]);
    return { list, roleId, before, now, ...change, gone: change.gone.filter((id) => !stays.has(id)) };
  };
}

/** Answers which roles somebody has after a row, beside their own until now. */
function rolesReader(byRole: readonly RoleChange[], isPrivate: boolean) {
  const next = new Map<string, { added: string[]; lost: string[] }>();
  const at = (id: string) => next.get(id) ?? { added: [], lost: [] };
  for (const { roleId, came, gone } of byRole) {
    for (const id of came) next.set(id, { ...at(id), added: [...at(id).added, roleId] });
    for (const id of gone) next.set(id, { ...at(id), lost: [...at(id).lost, roleId] });
  }
  return (id: string, own: readonly string[]): readonly string[] => {
    const { added, lost } = at(id);
    if (!isPrivate) return union(difference(own, lost), added);
    const answers = byRole.flatMap(({ roleId, now }) => (now.some((each) => each.id === id) ? roleId : []));
    const left = answers.length > 0 ? difference(own, lost) : [];
    return added.length > 0 || left.length === 0 ? answers : left;
  };
}

/** Of each list, who has come and gone by the changes. */
function movesOf(
  byRole: readonly RoleChange[],
  changes: readonly Change[],
  { people }: ImportContext,
): readonly Move[] {
  const [moved, changed] = partition(changes, ({ hasSameRoles }) => hasSameRoles).map(
    (some) => new Set(some.map(({ id }) => id)),
  );
  const namesOf = (ids: readonly string[]): readonly string[] =>
    ids.flatMap((id) => (changed?.has(id) ? (people.get(id)?.name ?? []) : []));
  return byRole
    .map(({ list, now, came, gone }) => ({
      list,
      came: [...namesOf(came), ...(now.some(({ id }) => moved?.has(id)) ? ["another order"] : [])],
      went: namesOf(gone),
    }))
    .filter(({ came, went }) => came.length + went.length > 0);
}

/** Who comes, goes or is something else by a row; nothing where it says what is known already. */
export function compareAttendance(
  { people: named }: Row,
  meeting: Pick<Meeting, "_id" | "mandatory"> | undefined,
  memory: Memory,
  context: ImportContext,
): Attendance | undefined {
  if (Object.keys(named).length === 0) return undefined;
  const { community, people, isPrivate } = context;
  const audience = getCollection(MEETINGS_ROLES).findDefaultRolesIds(community._id);
  const present = new Present(meeting, context);
  const byRole = Object.entries(named).map(roleComparer(present, audience, memory, context));
  const rolesAfter = rolesReader(byRole, isPrivate);
  const onStage = isPrivate ? [] : byRole.filter(({ roleId }) => !audience.includes(roleId));
  const places = placesAfter(
    uniq(onStage.flatMap(({ before }) => before.map(([, id]) => id))),
    uniq(onStage.flatMap(({ now }) => now.map(({ id }) => id))),
    new Set(onStage.flatMap(({ came }) => came)),
    () => present.lastPosition(),
  );
  const concerned = byRole.flatMap(({ came, gone }) => [...came, ...gone]);
  const changes = union(concerned, [...places.keys()]).flatMap((id): Change | [] => {
    const member = people.get(id);
    const { rolesIds: own = [], position: before } = present.of(id) ?? {};
    const wanted = rolesAfter(id, own);
    const rolesIds = [...(wanted.length === 0 && own.length > 0 && meeting?.mandatory ? audience : wanted)];
    const position = rolesIds.length > 0 ? places.get(id) : undefined;
    const hasSameRoles = isEqual(sortBy(own), sortBy(rolesIds));
    if (!member || (hasSameRoles && (position === undefined || position === before))) return [];
    return { ...member, rolesIds, hasSameRoles, ...(position !== undefined && { position }) };
  });
  const takenOff = onStage.flatMap(({ list, roleId, entries, came }) =>
    entries.some(([, id, isBrought]) => isBrought && !came.includes(id) && !present.holds(id, roleId))
      ? list
      : [],
  );
  return {
    changes: sortBy(changes, ({ rolesIds }) => rolesIds.length > 0),
    lists: Object.fromEntries(byRole.map(({ list, entries }) => [list, entries])),
    coming: Object.fromEntries(byRole.map(({ list, came }) => [list, came])),
    moves: movesOf(byRole, changes, context),
    takenOff,
  };
}

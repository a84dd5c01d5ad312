import { atWork } from "korvessa-importer/server/import/at-work";
import { clearPeopleRoles, updateMemberships } from "korvessa-collections/collections/meetings/people-roles";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { findPeopleIds } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { chunk, difference, isEqual, sortBy, union } from "korvessa-vendor/lodash";

const { MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;

/** Each joins calendars and counts, which takes a while. */
const AT_ONCE = 5;

type Attendance = Readonly<{
  /** All people of the row, with the roles that they shall have. */
  wanted: PeopleRoles;
  /** Those of them who do not have these roles yet. */
  missing: PeopleRoles;
  /** Who has a role of the row without being named there. */
  others: readonly string[];
}>;

/** Who takes part in a meeting by the row, and who does now; nothing when both are the same. */
export function newAttendance(
  row: Row,
  meeting: Pick<Meeting, "_id" | "isPrivate"> | undefined,
  context: ImportContext,
): Attendance | undefined {
  const communityId = context.community._id;
  const roles = getCollection(MEETINGS_ROLES);
  const people = new Map<string, { rolesIds: string[]; position: number }>();
  const named = Object.entries(row.people).map(([key, known]) => {
    const role = roles.findOne({ communityId, key });
    if (!role) throw new ImporterError("Invalid Mapping", `Meetings have no role "${key}"`);
    for (const [position, personId] of findPeopleIds(known, context).entries()) {
      const { rolesIds = [] } = people.get(personId) ?? {};
      people.set(personId, { position, ...people.get(personId), rolesIds: [...rolesIds, role._id] });
    }
    return role._id;
  });
  if (named.length === 0) return undefined;

  const present = meeting
    ? getCollection(MEETINGS_MEMBERSHIPS).find({ meetingId: meeting._id, communityId }).fetch()
    : [];
  const rolesOf = new Map(present.map(({ personId = "", rolesIds = [] }) => [personId, rolesIds]));
  // Whatever else somebody is there stays with them.
  const wanted = [...people].map(([personId, { rolesIds, position }]) => {
    const all = union(difference(rolesOf.get(personId) ?? [], named), rolesIds);
    return [personId, { rolesIds: all, position }] as const;
  });
  const missing = wanted.filter(
    ([personId, { rolesIds }]) => !isEqual(sortBy(rolesIds), sortBy(rolesOf.get(personId))),
  );
  // A list of changes leaves out who has not changed: nobody is taken off by it.
  if (context.isPartial) {
    if (missing.length === 0) return undefined;
    const kept = [...rolesOf].filter(([personId]) => !people.has(personId));
    const all = [...wanted, ...kept.map(([personId, rolesIds]) => [personId, { rolesIds }] as const)];
    return { wanted: Object.fromEntries(all), missing: Object.fromEntries(missing), others: [] };
  }
  // The audience of a public meeting has also come by itself.
  const chosen = meeting?.isPrivate ? named : difference(named, roles.findDefaultRolesIds(communityId));
  const others = [...rolesOf].flatMap(([personId, rolesIds]) =>
    !people.has(personId) && rolesIds.some((id) => chosen.includes(id)) ? personId : [],
  );
  if (missing.length === 0 && others.length === 0) return undefined;
  return { wanted: Object.fromEntries(wanted), missing: Object.fromEntries(missing), others };
}

/** Brings the people of a public meeting, however many they are, a few at a time. */
export async function bringPeople(row: Row, meeting: Meeting, context: ImportContext): Promise<void> {
  const attendance = newAttendance(row, meeting, context);
  if (!attendance) return;
  const { _id: meetingId, mandatory } = meeting;
  const kind = { communityId: context.community._id, mandatory };
  for (const personIds of chunk(attendance.others, AT_ONCE)) {
    atWork(() => atomic(() => clearPeopleRoles(meetingId, kind, { personId: { $in: personIds } })));
    await othersTurn();
  }
  for (const people of chunk(Object.entries(attendance.missing), AT_ONCE)) {
    const _peopleRoles = Object.fromEntries(people);
    atWork(() => atomic(() => updateMemberships(meetingId, { ...kind, _peopleRoles }, true)));
    await othersTurn();
  }
}

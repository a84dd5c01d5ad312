import type Meeting from "korvessa-collections/models/meetings/meeting";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { findPeopleIds, labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_ZEMLO_MODE, MEETINGS_ZEMLO_MODE_NAMES } from "korvessa-utilities/constants/meetings";
import { isEqual, sortBy } from "korvessa-vendor/lodash";

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;

const MODES: Readonly<Record<string, string>> = {
  [MEETINGS_ZEMLO_MODE_NAMES.WEBINAR]: MEETINGS_ZEMLO_MODE.WEBINAR,
  [MEETINGS_ZEMLO_MODE_NAMES.MEETING]: MEETINGS_ZEMLO_MODE.GROUP_MEETING,
};

const MINUTE = 60_000;

/** By the outside system's id; a row without one by its name and its start. */
export function findMeeting(row: Row, { community }: ImportContext): Meeting | undefined {
  const externalId = nameIn(row, "externalId");
  const scope = { communityId: community._id, removedAt: null };
  const { startsAt = null } = row.fields;
  const by = externalId ? { externalId } : { name: nameIn(row, "name") ?? "", startsAt };
  return getCollection(MEETINGS).findOne({ ...scope, ...by });
}

/** An outside system tells the end, the parent's own id and the names of places and modes. */
function toStored(row: Row, existing: Meeting | undefined, context: ImportContext): Fields {
  const { endsAt, location, parentExternalId: _, meetingZEMLOMode: mode, ...fields } = row.fields;
  const startsAt = fields["startsAt"] ?? existing?.startsAt;
  const externalId = nameIn(row, "parentExternalId");
  const scope = { communityId: context.community._id, removedAt: null };
  const parent = externalId ? getCollection(MEETINGS).findOne({ ...scope, externalId }) : undefined;
  return {
    ...fields,
    ...(endsAt instanceof Date &&
      startsAt instanceof Date && { duration: (endsAt.getTime() - startsAt.getTime()) / MINUTE }),
    ...(location !== undefined && { locationId: context.locationId(location) }),
    ...(parent && { parentId: parent._id }),
    ...(mode !== undefined && { meetingZEMLOMode: MODES[nameIn(row, "meetingZEMLOMode") ?? ""] ?? mode }),
  };
}

/** The people whom the row names, with their roles; nothing when the meeting has just these already. */
function newPeople(row: Row, meetingId: string | undefined, context: ImportContext): PeopleRoles | undefined {
  const communityId = context.community._id;
  const people: Record<string, { rolesIds: string[]; position: number }> = {};
  const named: string[] = [];
  for (const [key, known] of Object.entries(row.people)) {
    const role = getCollection(MEETINGS_ROLES).findOne({ communityId, key });
    if (!role) throw new ImporterError("Invalid Mapping", `Meetings have no role "${key}"`);
    named.push(role._id);
    for (const [position, personId] of findPeopleIds(known, context).entries()) {
      const { rolesIds } = (people[personId] ??= { rolesIds: [], position });
      rolesIds.push(role._id);
    }
  }
  if (named.length === 0) return undefined;
  const present = meetingId
    ? getCollection(MEETINGS_MEMBERSHIPS)
        .find({ meetingId, communityId, rolesIds: { $in: named } })
        .fetch()
    : [];
  const pairs = (all: readonly (readonly [string, readonly string[]])[]): string[] =>
    sortBy(all.flatMap(([personId, rolesIds]) => rolesIds.map((roleId) => `${personId} ${roleId}`)));
  const before = pairs(present.map(({ personId = "", rolesIds = [] }) => [personId, rolesIds]));
  const after = pairs(Object.entries(people).map(([personId, { rolesIds }]) => [personId, rolesIds]));
  return isEqual(before, after) ? undefined : people;
}

const importMeetingAs =
  (kind: Readonly<Fields>) =>
  (row: Row, context: ImportContext): Outcome => {
    const existing = findMeeting(row, context);
    if (!existing && !row.fields["name"]) throw new ImporterError("No Name", "A new meeting needs a name");
    const communityId = context.community._id;
    const fields = {
      ...kind,
      ...toStored(row, existing, context),
      ...labelsAfter(row, existing?.labelsIds ?? [], context),
    };
    const _peopleRoles = newPeople(row, existing?._id, context);
    const people = _peopleRoles && { _peopleRoles };
    const outcome = context.save(fields, existing, (document) =>
      getCollection(MEETINGS).insert({ ...document, ...people, communityId }),
    );
    if (!existing || !people) return outcome;
    getCollection(MEETINGS).update({ _id: existing._id, communityId }, { $set: people }, { communityId });
    return { ...outcome, how: "updated", written: { ...outcome.written, ...people } };
  };

export const importMeeting = importMeetingAs({});
export const importPrivateMeeting = importMeetingAs({ isPrivate: true });

import { atWork } from "korvessa-importer/server/import/at-work";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { bringPeople, newAttendance } from "korvessa-importer/server/import/attendance";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { filesAfter } from "korvessa-importer/server/import/files";
import { newsOf, noteImport } from "korvessa-importer/server/import/last-import";
import { findSessionByOutsideId, labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_ZEMLO_MODE, MEETINGS_ZEMLO_MODE_NAMES } from "korvessa-utilities/constants/meetings";
import { omit } from "korvessa-vendor/lodash";

const { MEETINGS } = COLLECTIONS_NAMES;

const MODES: Readonly<Record<string, string>> = {
  [MEETINGS_ZEMLO_MODE_NAMES.WEBINAR]: MEETINGS_ZEMLO_MODE.WEBINAR,
  [MEETINGS_ZEMLO_MODE_NAMES.MEETING]: MEETINGS_ZEMLO_MODE.GROUP_MEETING,
};

const MINUTE = 60_000;

type Kind = Readonly<{ isPrivate: boolean }>;

/** Outside systems number sessions and private meetings each for themselves. */
const kindOf = ({ isPrivate }: Kind): Fields => ({ isPrivate: isPrivate || { $ne: true } });

/** By the outside system's id; a row without one by its name and its start. */
const findMeeting =
  (kind: Kind) =>
  (row: Row, { community }: ImportContext): Meeting | undefined => {
    const externalId = nameIn(row, "externalId");
    const scope = { communityId: community._id, removedAt: null, ...kindOf(kind) };
    const { startsAt = null } = row.fields;
    const by = externalId ? { externalId } : { name: nameIn(row, "name") ?? "", startsAt };
    return getCollection(MEETINGS).findOne({ ...scope, ...by });
  };

const PRIVATE = { isPrivate: true } as const;
const PUBLIC = { isPrivate: false } as const;

export const findSession = findMeeting(PUBLIC);
export const findPrivateMeeting = findMeeting(PRIVATE);

const findParent = (row: Row, context: ImportContext): Meeting | undefined =>
  findSessionByOutsideId(nameIn(row, "parentExternalId"), context);

/** A session of which only the day is known begins at no time of it, until a later import names one. */
function startTimeAfter({ fields, days }: Row, existing: Meeting | undefined): Fields {
  if (days.includes("startsAt")) return { hasStartTime: false };
  return fields["startsAt"] && existing?.hasStartTime === false ? { hasStartTime: true } : {};
}

function minutesBetween(startsAt: Date, endsAt: Date): number {
  if (endsAt < startsAt) throw new ImporterError("Invalid End", "A meeting cannot end before it begins");
  return (endsAt.getTime() - startsAt.getTime()) / MINUTE;
}

/** An outside system tells the end, the parent's own id and the names of places and modes. */
function toStored(row: Row, existing: Meeting | undefined, context: ImportContext): Fields {
  const { endsAt, location, parentExternalId: _, meetingZEMLOMode: mode, ...others } = row.fields;
  const fields = omit(others, "files", "videos");
  const startsAt = fields["startsAt"] ?? existing?.startsAt;
  const parent = findParent(row, context);
  return {
    ...fields,
    ...(endsAt instanceof Date && startsAt instanceof Date && { duration: minutesBetween(startsAt, endsAt) }),
    ...startTimeAfter(row, existing),
    ...(location !== undefined && { locationId: context.locationId(location) }),
    ...(parent && { parentId: parent._id }),
    ...(mode !== undefined && { meetingZEMLOMode: MODES[nameIn(row, "meetingZEMLOMode") ?? ""] ?? mode }),
    ...filesAfter(row, existing, context),
  };
}

/** What would come in without a word, though it is mostly a mistake in the file. */
function hintsAt({ fields }: Row, existing: Meeting | undefined, { community }: ImportContext): string[] {
  const { startsAt, endsAt } = fields;
  const isOutside =
    startsAt instanceof Date &&
    !moment
      .tz(startsAt, community.timeZone ?? "UTC")
      .isBetween(community.startsAt, community.endsAt, "day", "[]");
  return [
    ...(isOutside ? ["It takes place outside of the event's days"] : []),
    ...(endsAt && !startsAt && !existing?.startsAt ? ["Its end is left out, since it has no start"] : []),
  ];
}

function saveMeeting(
  row: Row,
  context: ImportContext,
  existing: Meeting | undefined,
  { isPrivate, ...people }: Partial<Kind> & Readonly<{ _peopleRoles?: PeopleRoles }> = {},
): Outcome {
  if (!existing && !row.fields["name"]) throw new ImporterError("No Name", "A new meeting needs a name");
  const communityId = context.community._id;
  const fields = {
    ...(isPrivate && { isPrivate }),
    ...toStored(row, existing, context),
    ...labelsAfter(row, existing?.labelsIds ?? [], context),
  };
  const saved = context.save(fields, existing, (document) =>
    getCollection(MEETINGS).insert({ ...document, ...people, communityId }),
  );
  const outcome = { ...saved, notes: hintsAt(row, existing, context) };
  if (!existing || !people._peopleRoles) return outcome;
  getCollection(MEETINGS).update({ _id: existing._id, communityId }, { $set: people }, { communityId });
  return { ...outcome, how: "updated" };
}

/** A session. Its people follow when all sessions are there: they can be thousands. */
export function importSession(row: Row, existing: Meeting | undefined, context: ImportContext): Outcome {
  const attendance = newAttendance(row, existing, context);
  const outcome = saveMeeting(row, context, existing);
  return attendance && outcome.how === "ignored" ? { ...outcome, how: "updated" } : outcome;
}

/** What needs the other sessions: one may stand in the list before its parent. */
export async function completeSession(given: Row, context: ImportContext): Promise<void> {
  const isAlone = Object.keys(given.people).length === 0 && !findParent(given, context);
  const meeting = isAlone ? undefined : findSession(given, context);
  if (!meeting) return;
  const { row, references } = newsOf(given, meeting, context);
  const parent = findParent(row, context);
  const communityId = context.community._id;
  if (parent && parent._id !== meeting.parentId)
    atWork(() =>
      getCollection(MEETINGS).update(
        { _id: meeting._id, communityId },
        { $set: { parentId: parent._id } },
        { communityId },
      ),
    );
  await bringPeople(row, meeting, context);
  noteImport(meeting._id, references, context);
}

/** The people of a private meeting come with it, since they are told who asks them. */
export function importPrivateMeeting(
  row: Row,
  existing: Meeting | undefined,
  context: ImportContext,
): Outcome {
  const attendance = newAttendance(row, existing, context);
  return saveMeeting(row, context, existing, {
    ...PRIVATE,
    ...(attendance && { _peopleRoles: attendance.wanted }),
  });
}

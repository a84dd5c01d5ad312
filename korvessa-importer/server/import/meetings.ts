import type Meeting from "korvessa-collections/models/meetings/meeting";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { bringPeople, newAttendance } from "korvessa-importer/server/import/attendance";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_ZEMLO_MODE, MEETINGS_ZEMLO_MODE_NAMES } from "korvessa-utilities/constants/meetings";

const { MEETINGS } = COLLECTIONS_NAMES;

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

function saveMeeting(
  row: Row,
  context: ImportContext,
  kind: Readonly<Fields>,
  people: Readonly<Fields> | undefined,
): Outcome {
  const existing = findMeeting(row, context);
  if (!existing && !row.fields["name"]) throw new ImporterError("No Name", "A new meeting needs a name");
  const communityId = context.community._id;
  const fields = {
    ...kind,
    ...toStored(row, existing, context),
    ...labelsAfter(row, existing?.labelsIds ?? [], context),
  };
  const outcome = context.save(fields, existing, (document) =>
    getCollection(MEETINGS).insert({ ...document, ...people, communityId }),
  );
  if (!existing || !people) return outcome;
  getCollection(MEETINGS).update({ _id: existing._id, communityId }, { $set: people }, { communityId });
  return { ...outcome, how: "updated" };
}

/** A session. Its people follow when all sessions are there: they can be thousands. */
export function importMeeting(row: Row, context: ImportContext): Outcome {
  const attendance = newAttendance(row, findMeeting(row, context), context);
  const outcome = saveMeeting(row, context, {}, undefined);
  return attendance && outcome.how === "ignored" ? { ...outcome, how: "updated" } : outcome;
}

export async function completeMeeting(row: Row, context: ImportContext): Promise<void> {
  const meeting = Object.keys(row.people).length > 0 ? findMeeting(row, context) : undefined;
  if (meeting) await bringPeople(row, meeting, context);
}

/** The people of a private meeting come with it, since they are told who asks them. */
export function importPrivateMeeting(row: Row, context: ImportContext): Outcome {
  const attendance = newAttendance(row, findMeeting(row, context), context);
  return saveMeeting(row, context, { isPrivate: true }, attendance && { _peopleRoles: attendance.wanted });
}

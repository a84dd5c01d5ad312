import { type Entry, idKey } from "korvessa-collections/collections/data-import/last-imports";
import { callOffLonely, isLonely } from "korvessa-collections/collections/meetings/left-alone";
import { createNotificationCampaign } from "korvessa-collections/collections/meetings/memberships/campaigns";
import {
  createMeetingNotificationCampaign,
  tellTakenOff,
} from "korvessa-collections/collections/meetings/notification-campaign";
import { atWork } from "korvessa-importer/server/import/at-work";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { type Attendance, compareAttendance } from "korvessa-importer/server/import/attendance";
import { applyChanges, bringPeople } from "korvessa-importer/server/import/bring-people";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { FILE_LISTS, filesAfter } from "korvessa-importer/server/import/files";
import {
  keyOf,
  leaveToOthers,
  type Memory,
  type News,
  newsOf,
  noteAt,
  PARENT,
  recall,
  remember,
} from "korvessa-importer/server/import/last-import";
import { hintsAtRecording, liveModeAfter, NO_VIDEO } from "korvessa-importer/server/import/live";
import { namedElsewhere, textsAfter } from "korvessa-importer/server/import/lists";
import { findSessionByOutsideId, labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import { NO_ROW, type Row } from "korvessa-importer/server/import/row";
import {
  type Finder,
  findFree,
  findMeant,
  isFreeAndAlike,
  MOST_ALIKE,
} from "korvessa-importer/server/import/whom";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import type { PeopleRoles } from "korvessa-schema/models/meetings/meeting";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { difference, omit, partition, pick, uniqBy } from "korvessa-vendor/lodash";

const { MEETINGS, MEETINGS_ROLES } = COLLECTIONS_NAMES;
const { ATTENDEE, CANCELED, DECLINED, UNRESPONDED } = ROLES_KEYS;

/** Who is in this list of a private meeting has accepted. */
const ACCEPTED = `people.${ATTENDEE}`;

const MINUTE = 60_000;

/** What has followed when all sessions were there. */
export type Completion = Pick<Attendance, "moves" | "takenOff"> &
  Readonly<{ id: string; isUpdated: boolean; parent: Fields }>;

const findHere = (selector: object, { community, isPrivate }: ImportContext): readonly Meeting[] =>
  getCollection(MEETINGS)
    .find(
      { ...selector, communityId: community._id, removedAt: null, isPrivate: isPrivate || { $ne: true } },
      { limit: MOST_ALIKE + 1 },
    )
    .fetch();

const FINDER: Finder<Meeting> = {
  get: (_id, context) => findHere({ _id }, context)[0],
  withId: (externalId, context) => findHere({ externalId }, context),
  called: (row, context) => {
    const name = nameIn(row, "name");
    const { startsAt } = row.fields;
    // A list of bookings may have no column for the time.
    const start = startsAt || row.emptied.includes("startsAt") ? { startsAt: startsAt ?? null } : {};
    return findFree(row, name ? findHere({ name, ...start }, context) : [], context);
  },
  canMean: () => true,
  canMeanById: isFreeAndAlike,
};

/** The session or private meeting that a row means, if it is there. */
export const findMeeting = (row: Row, context: ImportContext): Meeting | undefined =>
  findMeant(row, FINDER, context);

/** The session to which another belongs, unless the same file takes it out. */
const findParent = (row: Row, context: ImportContext): Meeting | undefined => {
  const name = nameIn(row, PARENT);
  return name && context.sheet.callsOff(idKey(name)) ? undefined : findSessionByOutsideId(name, context);
};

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
  const { endsAt, location, [PARENT]: _, ...fields } = row.fields;
  const startsAt = fields["startsAt"] ?? existing?.startsAt;
  // Of one that is there already the parent follows when all sessions are.
  const parent = existing ? undefined : findParent(row, context);
  return {
    ...fields,
    ...(endsAt instanceof Date && startsAt instanceof Date && { duration: minutesBetween(startsAt, endsAt) }),
    ...startTimeAfter(row, existing),
    ...(location !== undefined && { locationId: context.locationId(location) }),
    ...(parent && { parentId: parent._id }),
    ...liveModeAfter(row, existing, context),
  };
}

/** What would come in without a word, though it is mostly a mistake in the file. */
function hintsAt(
  { row: { fields }, told }: News,
  existing: Meeting | undefined,
  { community, isPrivate }: ImportContext,
): string[] {
  const { startsAt, endsAt } = fields;
  const isOutside =
    startsAt instanceof Date &&
    !moment
      .tz(startsAt, community.timeZone ?? "UTC")
      .isBetween(community.startsAt, community.endsAt, "day", "[]");
  return [
    ...(isOutside ? ["It takes place outside of the event's days"] : []),
    ...(endsAt && !startsAt && !existing?.startsAt ? ["Its end is left out, since it has no start"] : []),
    ...(told.lacksVideo && !existing?.enabledForZEMLO ? [NO_VIDEO] : []),
    ...(fields["enabledForZEMLO"] === true && !isPrivate ? hintsAtRecording(told, existing) : []),
  ];
}

const PLACE = ["startsAt", "endsAt", "duration", "location"];

/** When and where a row has a meeting take place, as far as that is news. */
export function newPlaceIn(told: Row, meeting: Meeting, context: ImportContext): Fields {
  const { fields, days } = newsOf(told, meeting, context).row;
  const row = { ...NO_ROW, fields: pick(fields, PLACE), days };
  return context.changes(toStored(row, meeting, context), meeting);
}

function saveMeeting(
  news: News,
  existing: Meeting | undefined,
  context: ImportContext,
  people: Readonly<{ _peopleRoles?: PeopleRoles }> = {},
): Outcome {
  const { row, cleared, before } = news;
  if (!existing && !row.fields["name"]) throw new ImporterError("No Name", "A new meeting needs a name");
  const communityId = context.community._id;
  const labels = labelsAfter(row, { present: existing?.labelsIds, before }, context);
  const files = filesAfter(row, existing, before, context);
  const texts = textsAfter(omit(row.lists, FILE_LISTS), existing, before, context);
  const fields = {
    ...(context.isPrivate && { isPrivate: true }),
    ...toStored(row, existing, context),
    ...labels.fields,
    ...files.fields,
    ...texts.fields,
  };
  const add = (document: Fields): string =>
    getCollection(MEETINGS).insert({ ...document, ...people, communityId });
  return {
    ...context.save(fields, existing, add, cleared),
    notes: hintsAt(news, existing, context),
    lists: { ...labels.lists, ...files.lists, ...texts.lists },
    moves: [...labels.moves, ...files.moves],
  };
}

/** A session. Its people follow when all sessions are there: they can be thousands. */
export const importSession = (news: News, existing: Meeting | undefined, context: ImportContext): Outcome =>
  saveMeeting(news, existing, context);

/**
 * Where a session belongs after a row, if that is another place than before. It keeps its old parent until the new one is
 * there, and one that somebody has given it here until the file names another.
 */
function parentAfter(
  row: Row,
  meeting: Meeting,
  before: Memory,
  context: ImportContext,
): Readonly<{ parentId: string | undefined; entries: readonly Entry[] }> | undefined {
  const [known] = before.lists[PARENT] ?? [];
  const isSaidElsewhere = (id: string | undefined): boolean =>
    namedElsewhere(before, PARENT).some(([, other]) => other === id);
  const isAsBrought = known !== undefined && meeting.parentId === known[1];
  if (row.emptied.includes(PARENT)) {
    if (!known) return undefined;
    const isCleared = isAsBrought && !isSaidElsewhere(known[1]) && !context.protects(PARENT);
    return { parentId: isCleared ? undefined : meeting.parentId, entries: [] };
  }
  const name = nameIn(row, PARENT);
  const isKnown = known?.[0] === name && !context.overwrites(PARENT);
  if (!name || (isKnown && getCollection(MEETINGS).findOne({ _id: known?.[1], removedAt: null })))
    return undefined;
  const parent = findParent(row, context);
  if (!parent || parent._id === meeting._id) return undefined;
  const isNews = isAsBrought || !isSaidElsewhere(parent._id) || context.overwrites(PARENT);
  const stays = !isNews || (meeting.parentId && context.protects(PARENT));
  return { parentId: stays ? meeting.parentId : parent._id, entries: [[name, parent._id, true]] };
}

/** Answers what it has written, if the session belongs elsewhere now. */
function bringParent(row: Row, meeting: Meeting, context: ImportContext): Fields {
  const key = keyOf(row, context);
  const before = recall(meeting, key, context);
  const after = parentAfter(row, meeting, before, context);
  if (!after) return {};
  const { parentId, entries } = after;
  const isNew = parentId !== (meeting.parentId ?? undefined);
  const communityId = context.community._id;
  atWork(() =>
    atomic(() => {
      const modifier = parentId ? { $set: { parentId } } : { $unset: { parentId: "" } };
      if (isNew) getCollection(MEETINGS).update({ _id: meeting._id, communityId }, modifier, { communityId });
      if (isNew && !parentId) leaveToOthers([PARENT], before);
      const lists = { ...before.lists, [PARENT]: entries };
      remember(meeting._id, { key, lists }, before, context);
    }),
  );
  return isNew ? { parentId: parentId ?? null } : {};
}

/** What needs the other sessions: one may stand in the list before its parent. Answers what has changed by it. */
export async function completeSession(row: Row, context: ImportContext): Promise<Completion | undefined> {
  const isAlone =
    Object.keys(row.people).length === 0 && !nameIn(row, PARENT) && !row.emptied.includes(PARENT);
  const meeting = isAlone ? undefined : findMeeting(row, context);
  if (!meeting) return undefined;
  const parent = bringParent(row, meeting, context);
  const attendance = await bringPeople(row, meeting, context);
  return {
    id: meeting._id,
    isUpdated: "parentId" in parent || Boolean(attendance?.changes.length),
    parent,
    moves: attendance?.moves ?? [],
    takenOff: attendance?.takenOff ?? [],
  };
}

/** Those who were to come to a private meeting have heard that it is canceled. Who is asked anew hears of it by that. */
function tellBackAgain(meetingId: string): void {
  const asked = getCollection(MEETINGS).findOne(meetingId)?.getMemberships({ withRoleKey: UNRESPONDED });
  createMeetingNotificationCampaign({
    meetingId,
    type: TYPES.MEETING_PRIVATE_CHANGED,
    systemCampaignName: SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION,
    except: asked?.map(({ personId }) => personId),
  });
}

const CALLED_OFF = "It was called off here, and so its people stay as they are";

const UNTOLD =
  'Nobody is told of it: whoever comes as "Accepted" has agreed already. To ask people by a mail, import them as "Unresponded", as in --map "Accepted=Unresponded"';

/** How an answer names those whom a later list brings into a meeting. */
const NOT_TOLD = "not told of it";

/** Whom a row has accept a meeting of which they have not heard: whoever is in it already was asked, or named before. */
function findUntold(
  meeting: Meeting | undefined,
  { changes, moves }: Pick<Attendance, "changes" | "moves">,
): readonly string[] {
  const came = moves.find(({ list }) => list === ACCEPTED)?.came ?? [];
  if (!meeting || came.length === 0) return came;
  const members = new Set(meeting.memberships().map(({ personId }) => personId));
  const known = changes.flatMap(({ personId, name }) => (members.has(personId) ? name : []));
  return difference(came, known);
}

/** The people of a private meeting come with it, since they are told who asks them. */
export function importPrivateMeeting(
  news: News,
  existing: Meeting | undefined,
  context: ImportContext,
): Outcome {
  const compared = compareAttendance(news.row, existing, news.before, context);
  const isOff = existing?.canceledAt ? !isLonely(existing) : false;
  const attendance = isOff ? undefined : compared;
  const { changes = [], lists, moves = [] } = attendance ?? {};
  const untold = findUntold(existing, { changes, moves });
  const _peopleRoles = Object.fromEntries(
    changes.map(({ personId, rolesIds }) => [personId, { rolesIds }] as const),
  );
  const [leaving, others] = partition(changes, ({ rolesIds }) => rolesIds.length === 0);
  if (existing && leaving.length > 0) {
    // Neither who leaves nor who is left alone needs to hear what else changes.
    const members = existing.memberships();
    applyChanges(existing, leaving, context);
    tellTakenOff(existing, existing, members);
    // Nobody is asked into a meeting in which they would be alone.
    const staying = existing.getMemberships({ withoutRoleKeys: [CANCELED, DECLINED] });
    if (uniqBy([...staying, ...others], "personId").length <= 1) callOffLonely([existing._id]);
  }
  const saved = saveMeeting(news, existing, context, attendance && { _peopleRoles });
  const last = existing ? undefined : noteAt(news.key, context);
  if (saved.id && last?.isOff && last.recordId) tellBackAgain(saved.id);
  const outcome = {
    ...saved,
    lists: { ...saved.lists, ...lists },
    moves: [
      ...(saved.moves ?? []),
      ...moves,
      ...(existing && untold.length > 0 ? [{ list: NOT_TOLD, came: untold, went: [] }] : []),
    ],
    notes: [
      ...(saved.notes ?? []),
      ...(isOff && compared?.changes.length ? [CALLED_OFF] : []),
      ...(untold.length > 0 ? [UNTOLD] : []),
    ],
  };
  if (!existing || changes.length === 0) return outcome;
  // A list can name in one column who was asked, and in another one who of them has accepted.
  const accepted = new Set(
    existing
      .getMemberships({ withRoleKey: ATTENDEE })
      .flatMap((membership) => (membership.includesUnrespondedRole() ? [] : membership.personId)),
  );
  applyChanges(existing, others, context);
  // Whom a list has had accept, and asks now, has heard of nothing.
  for (const membership of existing.getMemberships({ withRoleKey: UNRESPONDED }))
    if (accepted.has(membership.personId)) createNotificationCampaign(membership, existing);
  const { _id, communityId } = existing;
  // Who has asked for a meeting hears of a refusal, and decides.
  const refusals = existing.hasMembershipsRequestor()
    ? []
    : getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], { $in: [CANCELED, DECLINED] });
  if (!existing.canceledAt) {
    if (changes.some(({ rolesIds }) => rolesIds.every((id) => refusals.includes(id)))) callOffLonely([_id]);
  } else if (!isLonely(existing))
    // It was called off since nobody was left to meet.
    getCollection(MEETINGS).update({ _id, communityId }, { $unset: { canceledAt: "" } });
  return { ...outcome, how: "updated" };
}

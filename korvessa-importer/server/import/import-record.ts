import { formerOf } from "korvessa-importer/server/import/alike";
import { noteGone, withOthers } from "korvessa-importer/server/import/changed-places";
import type { ImportContext, Imported, Kind, Outcome } from "korvessa-importer/server/import/context";
import type { Fate } from "korvessa-importer/server/import/criteria";
import {
  type Completion,
  completeSession,
  findMeeting,
  importPrivateMeeting,
  importSession,
} from "korvessa-importer/server/import/meetings";
import {
  forget,
  forgetCalledOff,
  forgetGone,
  isBackAgain,
  leaveToOthers,
  namesAfter,
  type News,
  newsOf,
  noteCalledOff,
  recall,
  remember,
  valuesAfter,
  WHO,
} from "korvessa-importer/server/import/last-import";
import { findOrganization, importOrganization } from "korvessa-importer/server/import/organizations";
import { formerIn, isOutdated, makeRoom } from "korvessa-importer/server/import/passed-ids";
import { findPerson, findRegistered, importPerson, otherIdOf } from "korvessa-importer/server/import/people";
import { nameIn } from "korvessa-importer/server/import/references";
import { endSecondId, goOnBySecondId, noteSecondId } from "korvessa-importer/server/import/second-ids";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";

type Model = Readonly<{
  collectionName: Imported;
  kind: Kind;
  find: (row: Row, context: ImportContext) => Found | undefined;
  /** Who or what goes by a row that takes it out. */
  findRemoved?: (row: Row, context: ImportContext) => Found | undefined;
  save: (row: Row, context: ImportContext) => Outcome;
  /** What takes long, and follows when all rows are there. It may be done twice. */
  complete?: (row: Row, context: ImportContext) => Promise<Completion | undefined>;
  /** The sessions of these have a list of their own, which says what becomes of them. */
  leavesChildren?: boolean;
}>;
type Found = Readonly<{ _id: string }>;

export const NEW_STAFF = "Event staff from now on, who check people in";

/** How an answer tells of somebody whose place another person takes. */
export const IN_PLACE_OF = "in place of";

/** Who has had the place that a row names somebody else in than before. */
const formerAt = (
  { row, told }: News,
  existing: Found | undefined,
  context: ImportContext,
): string | undefined =>
  existing && WHO.some((field) => Object.hasOwn(row.fields, field))
    ? formerOf(told, existing, context)
    : undefined;

/** Saves what a row says anew, and notes what it has said and brought. */
const saveNews =
  <Existing extends Found>(
    find: (row: Row, context: ImportContext) => Existing | undefined,
    save: (news: News, existing: Existing | undefined, context: ImportContext) => Outcome,
  ) =>
  (row: Row, context: ImportContext, existing = find(row, context)): Outcome => {
    const news = newsOf(row, existing, context);
    const former = formerAt(news, existing, context);
    const outcome = save(news, existing, context);
    const { id } = outcome;
    if (id) {
      const before = existing ? news.before : recall({ _id: id }, context);
      const lists = { ...news.before.lists, ...outcome.lists };
      leaveToOthers(news.cleared, before);
      const { key } = news;
      const names = namesAfter(row, key, before);
      remember(id, { key, names, values: valuesAfter(row, news, id, context), lists }, before, context);
    }
    const isNewStaff = outcome.written?.["membership.isEventStaff"] === true;
    const notes = [...(outcome.notes ?? []), ...(isNewStaff ? [NEW_STAFF] : [])];
    const places = former ? [{ list: IN_PLACE_OF, came: [], went: [former] }] : [];
    const moves = existing ? [...(outcome.moves ?? []), ...places] : [];
    return { ...outcome, kept: news.kept, moves, notes };
  };

const PASSED_ELSEWHERE =
  "Another list has somebody else by this id since, and this one says nothing new of it";

const saveNamed = saveNews(findPerson, importPerson);

/** In whose place a row brings somebody. */
export function findFormer(row: Row, context: ImportContext): string | undefined {
  const owner = findPerson(row, context);
  if (!owner || isOutdated(row, owner, context)) return undefined;
  return formerIn(row, owner, context) ?? formerAt(newsOf(row, owner, context), owner, context);
}

/** Brings somebody whose ticket has been another one's as whoever they are, and never as that one. */
function savePerson(row: Row, context: ImportContext): Outcome {
  const owner = findPerson(row, context);
  if (owner && isOutdated(row, owner, context)) return { how: "ignored", notes: [PASSED_ELSEWHERE] };
  const former = owner && makeRoom(row, owner, context);
  const places = former ? [{ list: IN_PLACE_OF, came: [], went: [former.name] }] : [];
  const present = former ? findPerson(row, context) : owner;
  const presentId = present && otherIdOf(row, present, context);
  if (presentId && (noteSecondId(row, present, context) || former))
    return {
      how: former ? (former.isGone ? "removed" : "updated") : "ignored",
      id: present._id,
      moves: places,
      notes: [`Their address is in the event already, by the id ${presentId}`],
    };
  endSecondId(row, context);
  const outcome = saveNamed(row, context, present);
  const moves = [...places, ...(outcome.moves ?? [])];
  return { ...outcome, moves, hasTakenOut: former?.isGone };
}

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
const sessions: Model = {
  collectionName: MEETINGS,
  kind: "sessions",
  find: findMeeting,
  save: withOthers(saveNews(findMeeting, importSession)),
  complete: completeSession,
};

/** What the rows of each data model become. */
export const MODELS: Readonly<Record<string, Model | undefined>> = {
  [DATA_MODEL_NAMES.PEOPLE]: {
    collectionName: PEOPLE_PROFILES,
    kind: "people",
    find: findPerson,
    findRemoved: findRegistered,
    save: savePerson,
  },
  [DATA_MODEL_NAMES.AGENDA_PARENTS]: { ...sessions, leavesChildren: true },
  [DATA_MODEL_NAMES.AGENDA]: sessions,
  [DATA_MODEL_NAMES.PRIVATE_MEETINGS]: {
    collectionName: MEETINGS,
    kind: "private meetings",
    find: findMeeting,
    save: withOthers(saveNews(findMeeting, importPrivateMeeting)),
  },
  [DATA_MODEL_NAMES.ORGANIZATIONS]: {
    collectionName: ORGANIZATIONS_PROFILES,
    kind: "organizations",
    find: findOrganization,
    save: saveNews(findOrganization, importOrganization),
  },
};

/** Some systems end their lists with a row of nothing. */
const isEmpty = ({ fields, lists, labels, people }: Row): boolean =>
  Object.keys(fields).length === 0 &&
  [lists, labels, people].every((part) => Object.values(part).every(({ length }) => length === 0));

export const EMPTY = "No column that is read holds anything";

export function importRow(row: Row, fate: Fate, { save }: Model, context: ImportContext): Outcome {
  if (fate === "ignore") {
    forgetGone(row, context);
    return { how: "ignored" };
  }
  return isEmpty(row) ? { how: "ignored", notes: [EMPTY] } : save(row, context);
}

/** An outside list decides nothing over those who look after the event. */
function requireNoOffice(_id: string): void {
  const { isAdmin, isEventStaff } = getCollection(PEOPLE_PROFILES).findOne(_id)?.membership ?? {};
  const office = isAdmin ? "administers the event" : isEventStaff && "is event staff";
  if (office)
    throw new ImporterError(
      "Holds An Office",
      `An import takes nobody out who ${office}. First take that from them with update-event.`,
    );
}

type IsKept = (id: string) => boolean;

/**
 * Takes a session out. Whoever wants to come hears that it is cancelled. Its talks go with it, but for those that this file
 * keeps or another list has. Answers the names of those that went.
 */
function removeSession(id: string, isKept: IsKept, context: ImportContext): readonly string[] {
  const communityId = context.community._id;
  const meetings = getCollection(MEETINGS);
  const talks = { parentId: id, communityId, removedAt: null, isChildTradeShow: { $ne: true } };
  const went: string[] = [];
  for (const talk of meetings.find(talks).fetch()) {
    if (talk._id === id) continue;
    if (isKept(talk._id)) {
      meetings.update({ _id: talk._id, communityId }, { $unset: { parentId: "" } }, { communityId });
    } else went.push(talk.name ?? "", ...removeSession(talk._id, isKept, context));
  }
  const meeting = meetings.findOne(id);
  if (meeting && !meeting.hasEnded(0)) meeting.cancel();
  meetings.remove({ _id: id, communityId });
  noteGone(context);
  forget(id, context);
  return went;
}

/** Whether another row has the same id and keeps its record. */
function isKeptById(row: Row, { collectionName, removals }: ImportContext): boolean {
  const id = nameIn(row, OUTSIDE_ID[collectionName]);
  return id !== undefined && !removals.hasSeveralIds && removals.kept.has(id);
}

/** What a row takes out, unless another row has the same id and keeps it. */
export const findGoing = (
  row: Row,
  { find, findRemoved = find }: Model,
  context: ImportContext,
): Found | undefined => (isKeptById(row, context) ? undefined : findRemoved(row, context));

const STAYS = "It has come again since it was called off, and stays; --accept-losses takes it out";

const IS_ELSEWHERE =
  "Another list has named it too, and does not bring it back by that; a file of another name with such rows alone does";

/** Takes out what a row says is to go, unless another row keeps it, or it has come again since the list has said so. */
export function takeOut(row: Row, model: Model, isKept: IsKept, context: ImportContext): Outcome {
  const { leavesChildren = false } = model;
  if (isKeptById(row, context)) return { how: "ignored" };
  const existing = findGoing(row, model, context);
  if (existing && isKept(existing._id)) return { how: "ignored" };
  const owner = context.kind === "people" ? findPerson(row, context) : undefined;
  if (owner && isOutdated(row, owner, context)) {
    noteCalledOff(row, undefined, context);
    return { how: "ignored", notes: [PASSED_ELSEWHERE] };
  }
  if (context.kind === "people") endSecondId(row, context);
  const stays = existing && !context.callsOffAgain && isBackAgain(row, existing, context);
  noteCalledOff(row, existing, context);
  if (stays) return { how: "ignored", notes: [STAYS] };
  forgetCalledOff(row, context);
  if (!existing) return { how: "ignored" };
  const notes = recall(existing, context).others.length > 0 ? [IS_ELSEWHERE] : [];
  const { _id: id } = existing;
  if (context.collectionName === MEETINGS) {
    const isToldElsewhere = (talk: string): boolean => recall({ _id: talk }, context).others.length > 0;
    const went = removeSession(
      id,
      (talk) => leavesChildren || isKept(talk) || isToldElsewhere(talk),
      context,
    );
    return { how: "removed", id, notes, moves: [{ list: "with it", came: [], went }] };
  }
  if (context.collectionName === PEOPLE_PROFILES) {
    const profile = getCollection(PEOPLE_PROFILES).findOne(id);
    const otherId = profile && goOnBySecondId(profile, context);
    if (otherId) return { how: "updated", id, notes: [`They stay by the id ${otherId}`] };
    requireNoOffice(id);
  }
  const removed = getCollection(context.collectionName).remove({
    _id: id,
    communityId: context.community._id,
  });
  if (removed > 0) forget(id, context);
  return removed > 0 ? { how: "removed", id, notes } : { how: "ignored", id };
}

import { idKey } from "korvessa-collections/collections/data-import/last-imports";
import { OUT_OF_RANGE } from "korvessa-collections/collections/meetings/rules/family";
import { timesAfter } from "korvessa-collections/collections/meetings/rules/meeting-change";
import { addressOf, calledHere } from "korvessa-importer/server/import/can-become";
import { noteGone, withOthers } from "korvessa-importer/server/import/changed-places";
import type { ImportContext, Imported, Kind, Outcome } from "korvessa-importer/server/import/context";
import type { Fate } from "korvessa-importer/server/import/criteria";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import {
  type Completion,
  completeSession,
  findMeeting,
  importPrivateMeeting,
  importSession,
  newPlaceIn,
} from "korvessa-importer/server/import/meetings";
import {
  idIn,
  isInOtherRow,
  isKeptByOther,
  isPartOf,
  keyOf,
  leaveToOthers,
  type News,
  newsOf,
  noteGoneWith,
  noteOff,
  recall,
  remember,
  valuesAfter,
} from "korvessa-importer/server/import/last-import";
import { findOrganization, importOrganization } from "korvessa-importer/server/import/organizations";
import { idAfter, leaveId } from "korvessa-importer/server/import/own-ids";
import { partOf } from "korvessa-importer/server/import/parts";
import { findPerson, importPerson } from "korvessa-importer/server/import/people";
import type { Row } from "korvessa-importer/server/import/row";
import {
  findMoved,
  findNewRow,
  findNoted,
  hasNameOf,
  isCalledOffAbove,
} from "korvessa-importer/server/import/whom";
import { isOtherAltogether, wordsAfter, wordsIn } from "korvessa-importer/server/import/words";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import { omit, uniq } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

type Found = Readonly<{ _id: string }>;
export type Model = Readonly<{
  collectionName: Imported;
  kind: Kind;
  find: (row: Row, context: ImportContext) => Found | undefined;
  save: (row: Row, context: ImportContext) => Outcome;
  /** What takes long, and follows when all rows are there. It may be done twice. */
  complete?: (row: Row, context: ImportContext) => Promise<Completion | undefined>;
  /** The sessions of these have a list of their own, which says what becomes of them. */
  leavesChildren?: boolean;
}>;

/** Some names are those of many. */
const SHOWN_NAMESAKES = 3;

export const NEW_STAFF = "Event staff from now on, who check people in";

/** How an answer tells of somebody whom a list has had by the id of a row, and who is called otherwise there now. */
export const IN_PLACE_OF = "in place of";

type Save<Existing> = (news: News, existing: Existing | undefined, context: ImportContext) => Outcome;

/** Saves what a row says anew of a record, or brings a new one, and notes what it has said and brought. */
function saveNews<Existing extends Found>(
  row: Row,
  existing: Existing | undefined,
  save: Save<Existing>,
  context: ImportContext,
): Outcome {
  const news = newsOf(row, existing, context);
  const { key, before } = news;
  const fields = {
    ...omit(news.row.fields, OUTSIDE_ID[context.collectionName]),
    ...idAfter(news, existing, context),
  };
  const outcome = save({ ...news, row: { ...news.row, fields } }, existing, context);
  const { id } = outcome;
  if (id) {
    const memory = existing ? before : recall({ _id: id }, key, context);
    const lists = { ...before.lists, ...outcome.lists };
    leaveToOthers(news.cleared, memory);
    const words = wordsAfter(row, context.kind, before.words);
    const { address = before.address } = outcome;
    const values = valuesAfter(row, news, id, context);
    remember(id, { key, words, values, lists, ...(address && { address }) }, memory, context);
  }
  const isNewStaff = outcome.written?.["membership.isEventStaff"] === true;
  const notes = [...(outcome.notes ?? []), ...(isNewStaff ? [NEW_STAFF] : [])];
  return { ...outcome, kept: news.kept, notes };
}

const STAYS_OUT = "Taken out, and stays out until the list has another id, name or address for them";

/** Of a talk: it follows in the list as before. */
export const CALLED_OFF_ABOVE = "The session to which it belongs was called off, and so it stays out";

/** Of what is not there: whether it was taken out, by a list or here, and the row says it as before. */
function whyOut(row: Row, context: ImportContext): Outcome | undefined {
  const note = findNoted(row, context);
  // That it went with its session was told then.
  if (isCalledOffAbove(row, context))
    return { how: "ignored", [note?.isOff ? "known" : "notes"]: [CALLED_OFF_ABOVE] };
  const isOut = note && !note.isOff && context.known.isSame(wordsIn(row, context.kind), note);
  return isOut ? { how: "ignored", id: note.recordId, notes: [STAYS_OUT] } : undefined;
}

const saving =
  <Existing extends Found>(
    find: (row: Row, context: ImportContext) => Existing | undefined,
    save: Save<Existing>,
  ) =>
  (row: Row, context: ImportContext): Outcome => {
    const existing = find(row, context);
    return (existing ? undefined : whyOut(row, context)) ?? saveNews(row, existing, save, context);
  };

const findProfile = (_id: string, { community: { _id: communityId } }: ImportContext): Profile | undefined =>
  getCollection(PEOPLE_PROFILES).findOne({ _id, communityId, removedAt: null });

/**
 * Who is to be named beside whom a row brings, where its list calls them otherwise than before: whoever goes on by the new name,
 * and whoever has had the id until now.
 */
function findFormer(row: Row, existing: Profile | undefined, context: ImportContext): readonly string[] {
  const present = findNoted(row, context);
  if (present && context.known.isSame(wordsIn(row, context.kind), present)) return [];
  const note = context.known.at(keyOf(row, context));
  const isRenamed = existing !== undefined && hasNameOf(row, existing) === false;
  const owner = note && !findNewRow(note, context) ? findProfile(note.recordId, context) : undefined;
  const stays = owner && owner._id !== existing?._id ? uniq([calledHere(owner), addressOf(owner)]) : [];
  return [
    ...(isRenamed ? [calledHere(existing)] : []),
    ...(stays.length > 0 ? [`${stays.filter(Boolean).join(", ")}, who stays`] : []),
  ];
}

/** In whose place a row would bring somebody. */
export const describeFormer = (row: Row, context: ImportContext): string =>
  findFormer(row, findPerson(row, context), context).join(", ");

/** How an answer names whoever is here by the name of somebody new. */
const ALSO_HERE = "also here";
const ALIKE =
  "Others of the same name are here with another address. If somebody is the same, first give the rows of your lists the address that stays, and import them; then take the other one out by a file with the other address and --remove";

/** Those who have the whole name of somebody new, and no other row of the list. */
function findNamesakes(row: Row, context: ImportContext): readonly Profile[] {
  const { firstName, lastName } = row.fields;
  if (!firstName || !lastName) return [];
  const selector = { communityId: context.community._id, removedAt: null, lastName, firstName };
  const found = getCollection(PEOPLE_PROFILES).find(selector, { limit: SHOWN_NAMESAKES }).fetch();
  return found.filter((profile) => !isInOtherRow(profile, keyOf(row, context), context));
}

const NAMELESS =
  'They have come without a name. Say which column has it, as in --map "Attendee=Full name" or --map "Vorname=First name"';

function savePerson(row: Row, context: ImportContext): Outcome {
  const existing = findPerson(row, context);
  const out = existing ? undefined : whyOut(row, context);
  if (out) return out;
  const went = findFormer(row, existing, context);
  const alike = existing ? [] : findNamesakes(row, context);
  const outcome = saveNews(row, existing, importPerson, context);
  const added = outcome.how === "added" && outcome.id ? findProfile(outcome.id, context) : undefined;
  const isNameless = added !== undefined && !added.firstName && !added.lastName;
  const came = alike.map((profile) => addressOf(profile) ?? `${calledHere(profile)} without an address`);
  return {
    ...outcome,
    moves: [
      ...(outcome.moves ?? []),
      ...(went.length > 0 ? [{ list: IN_PLACE_OF, came: [], went }] : []),
      ...(came.length > 0 ? [{ list: ALSO_HERE, came, went: [] }] : []),
    ],
    notes: [...(outcome.notes ?? []), ...(isNameless ? [NAMELESS] : []), ...(came.length > 0 ? [ALIKE] : [])],
  };
}

const saveWithOthers = withOthers(saving(findMeeting, importSession));

/** The talks that keep a session from moving to the time of its row, and that no list has any more. */
function findStale(row: Row, context: ImportContext): readonly Meeting[] {
  const session = findMeeting(row, context);
  if (!session) return [];
  const written = newPlaceIn(row, session, context);
  const { startsAt, _endsAt } = timesAfter({ written, stored: session });
  const outside = { $or: [{ startsAt: { $lt: startsAt } }, { _endsAt: { $gt: _endsAt } }] };
  return getCollection(MEETINGS)
    .find({ parentId: session._id, communityId: context.community._id, removedAt: null, ...outside })
    .fetch()
    .filter((talk) => recall(talk, "", context).others.every(({ isMissing }) => isMissing));
}

/** A session moves with the talks of its own list. Those of another one are still where they were. */
function saveSession(row: Row, context: ImportContext): Outcome {
  try {
    return saveWithOthers(row, context);
  } catch (error) {
    if (!(error instanceof MethodError) || error.reason !== OUT_OF_RANGE) throw error;
    const stale = findStale(row, context).map(({ name }) => `“${name}”`);
    throw new ImporterError(
      "Talks Elsewhere",
      stale.length > 0
        ? `It keeps its old time, since a talk of it is in no list any more, and would lie outside of the new one: ${stale.join(", ")}. Import its row again: with its new time, or marked as cancelled and with --remove "Status=cancelled"`
        : "Its talks would lie outside of its new time. If they stand in another list, import that one first, and then this one again",
    );
  }
}

const sessions: Model = {
  collectionName: MEETINGS,
  kind: "sessions",
  find: findMeeting,
  save: saveSession,
  complete: completeSession,
};

/** What the rows of each data model become. */
export const MODELS: Readonly<Record<string, Model | undefined>> = {
  [DATA_MODEL_NAMES.PEOPLE]: {
    collectionName: PEOPLE_PROFILES,
    kind: "people",
    find: findPerson,
    save: savePerson,
  },
  [DATA_MODEL_NAMES.AGENDA_PARENTS]: { ...sessions, leavesChildren: true },
  [DATA_MODEL_NAMES.AGENDA]: sessions,
  [DATA_MODEL_NAMES.PRIVATE_MEETINGS]: {
    collectionName: MEETINGS,
    kind: "private meetings",
    find: findMeeting,
    save: withOthers(saving(findMeeting, importPrivateMeeting)),
  },
  [DATA_MODEL_NAMES.ORGANIZATIONS]: {
    collectionName: ORGANIZATIONS_PROFILES,
    kind: "organizations",
    find: findOrganization,
    save: saving(findOrganization, importOrganization),
  },
};

/** Some systems end their lists with a row of nothing. */
const isEmpty = ({ fields, lists, labels, people }: Row): boolean =>
  Object.keys(fields).length === 0 &&
  [lists, labels, people].every((part) => Object.values(part).every(({ length }) => length === 0));

export const EMPTY = "No column that is read holds anything";

export function importRow(row: Row, fate: Fate, { save }: Model, context: ImportContext): Outcome {
  if (fate === "ignore") return { how: "ignored" };
  return isEmpty(row) ? { how: "ignored", notes: [EMPTY] } : save(row, context);
}

/** An outside list decides nothing over those who look after the event. */
function requireNoOffice({ membership: { isAdmin, isEventStaff } }: Profile): void {
  const office = isAdmin ? "administers the event" : isEventStaff && "is event staff";
  if (office)
    throw new ImporterError(
      "Holds An Office",
      `An import takes nobody out who ${office}. First take that from them with update-event.`,
    );
}

/**
 * Takes a session out. Whoever wants to come hears that it is cancelled. Its talks go with it, but for those that a list has
 * elsewhere by now. Answers the names of those that went.
 */
function removeSession(
  id: string,
  leavesChildren: boolean,
  context: ImportContext,
  above = "",
): readonly string[] {
  const communityId = context.community._id;
  const meetings = getCollection(MEETINGS);
  const talks = { parentId: id, communityId, removedAt: null, isChildTradeShow: { $ne: true } };
  const went: string[] = [];
  for (const talk of meetings.find(talks).fetch()) {
    if (talk._id === id) continue;
    const { others } = recall(talk, "", context);
    const isPart = others.length === 0 || others.some((note) => isPartOf(id, note, context));
    if (leavesChildren || !isPart) {
      meetings.update({ _id: talk._id, communityId }, { $unset: { parentId: "" } }, { communityId });
    } else went.push(talk.name ?? "", ...removeSession(talk._id, leavesChildren, context, id));
  }
  const meeting = meetings.findOne(id);
  if (meeting && !meeting.hasEnded(0)) meeting.cancel();
  meetings.remove({ _id: id, communityId });
  noteGone(context);
  noteGoneWith(id, above, context);
  return went;
}

/**
 * What a row takes out: whom or what its list means by it, also where the outside system has forgotten the name. What it has
 * called off before is that record alone: whatever is back since is another one, and stays.
 */
function findGoing(row: Row, { find, collectionName }: Model, context: ImportContext): Found | undefined {
  const note = findNoted(row, context);
  const words = wordsIn(row, context.kind);
  if (!note || (note.isOff && isOtherAltogether(words, note.words))) return find(row, context);
  const moved = note.isOff ? undefined : findMoved(words, note.key, context);
  return getCollection(collectionName).findOne({ _id: (moved ?? note).recordId, removedAt: null });
}

/** Takes out what a row says is to go, unless the list has it by another row too, or others count on somebody. */
export function takeOut(row: Row, model: Model, context: ImportContext): Outcome {
  const { collectionName, community } = context;
  const key = keyOf(row, context);
  if (!key || context.sheet.has(key)) return { how: "ignored" };
  const existing = findGoing(row, model, context);
  const isKept = existing !== undefined && isKeptByOther(existing._id, key, context);
  noteOff(row, existing?._id, context);
  if (!existing) return { how: "ignored" };
  const { _id: id } = existing;
  if (isKept) {
    const other = leaveId(existing, idIn(key) ?? "", context);
    // Another row can call them off by that one too.
    const stays = other !== undefined && !context.sheet.callsOff(idKey(other));
    return { how: "ignored", id, notes: stays ? [`They stay by the id ${other}`] : [] };
  }
  if (collectionName === MEETINGS) {
    const went = removeSession(id, model.leavesChildren === true, context);
    return { how: "removed", id, moves: [{ list: "with it", came: [], went }] };
  }
  const profile = collectionName === PEOPLE_PROFILES ? findProfile(id, context) : undefined;
  if (profile) requireNoOffice(profile);
  const part = profile && partOf(profile);
  if (part !== undefined)
    return {
      how: "ignored",
      id,
      notes: [
        `They have a part in “${part}”, and stay. Once that no longer names them, the next import of this list takes them out`,
      ],
    };
  const removed = getCollection(collectionName).remove({ _id: id, communityId: community._id });
  return { how: removed > 0 ? "removed" : "ignored", id };
}

import {
  type Entry,
  idKey,
  type LastImport,
  lastImports,
  type Said,
} from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { digest } from "korvessa-importer/server/import/digest";
import { OUTSIDE_ID, storedNameOf } from "korvessa-importer/server/import/fields";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { isOtherAltogether, ownNameOf, wordsIn } from "korvessa-importer/server/import/words";
import { getCollection } from "korvessa-platform/collection/registry";
import { equals } from "korvessa-platform/ejson";
import { get, mapValues, omit, partition, pick, pickBy } from "korvessa-vendor/lodash";

/** By these a record is found again. They are compared with it at each import. */
const IDENTITY = ["membership.externalId", "person.externalId", "externalId"];

/** Only together they say when a session takes place. */
const TIMES = ["startsAt", "endsAt", "duration"];

/** Another record, which comes and goes by itself. */
export const PARENT = "parentExternalId";

/** What a row says of each value, as digests. */
export function digestValues({
  fields,
  days,
}: Pick<Row, "fields" | "days">): Readonly<Record<string, string>> {
  return mapValues(omit(fields, IDENTITY, PARENT), (value, name) =>
    digest(TIMES.includes(name) ? [value, days.includes(name)] : value),
  );
}

type Statement = Pick<
  LastImport,
  "key" | "words" | "address" | "values" | "lists" | "coming" | "isOff" | "isMissing"
>;
export type Lists = LastImport["lists"];

/**
 * What a row's list has said and brought of a record by the key of the row, and what is said of it besides: by other lists,
 * and by other rows of this one. `_id` is missing where the key is new.
 */
export type Memory = Statement &
  Readonly<{
    _id?: string;
    others: readonly LastImport[];
    /** Notes by keys that the list has no longer: their records go on by this one. */
    earlier: readonly LastImport[];
  }>;

const NOTHING: Statement = { key: "", words: [], values: {}, lists: {}, coming: {} };

/** By what a list knows a row again: by its id, else by its address or its name. Nothing when it has none of them. */
export function keyOf(row: Row, context: Pick<ImportContext, "collectionName" | "kind" | "sheet">): string {
  const id = nameIn(row, OUTSIDE_ID[context.collectionName]);
  if (id) return idKey(id);
  const name = ownNameOf(row, context);
  return name ? digest(name) : "";
}

const isId = (key: string): boolean => key.startsWith(idKey(""));

/** The id that a key stands for. */
export const idIn = (key: string): string | undefined =>
  isId(key) ? key.slice(idKey("").length) : undefined;

/** Stands before the key of a note whose row means somebody or something else by now. */
const LEFT = "~";
export const hasLeft = ({ key }: Pick<LastImport, "key">): boolean => key.startsWith(LEFT);

export type List = Pick<ImportContext, "community" | "kind" | "source">;

const scopeOf = ({ community, kind, source }: List) => ({ communityId: community._id, kind, source });

/** What a list has said by a key. Of what is gone, an earlier version has kept digests of the ids. */
export const noteAt = (key: string, list: List): LastImport | undefined =>
  key
    ? lastImports.findOne({ ...scopeOf(list), key: isId(key) ? { $in: [key, digest(key)] } : key })
    : undefined;

/** Of those whose key stands for others by now, and whom no row means. */
export const findLeft = (list: List): readonly LastImport[] =>
  lastImports.find({ ...scopeOf(list), key: { $gte: LEFT, $lt: `${LEFT}${LEFT}` } }).fetch();

/** The key that somebody has left to others. */
export const leftKey = ({ key }: LastImport): string => key.slice(LEFT.length);

/**
 * Whether a list has a note of its own by another key no longer, since no row calls the record by it. A feed may tell only of what
 * has changed.
 */
function isEarlier(note: LastImport, key: string, context: ImportContext): boolean {
  const { key: other, isOff } = note;
  if (isOff) return false;
  // Ids that differ in capitals alone are the same.
  if (hasLeft({ key: other }) || other.toLowerCase() === key.toLowerCase()) return true;
  const call = context.sheet.find(other);
  if (call) return context.known.areOthers(call.words, note);
  return context.sheet.isWhole || !isId(other);
}

export function recall(
  record: Readonly<{ _id: string }> | undefined,
  key: string,
  context: ImportContext,
): Memory {
  const all = record ? lastImports.find({ recordId: record._id }).fetch() : [];
  const [ownList, elsewhere] = partition(all, ({ source }) => source === context.source);
  const own = ownList.find((note) => note.key === key);
  const [earlier, present] = partition(
    ownList.filter((note) => note !== own),
    (note) => isEarlier(note, key, context),
  );
  // What was called off and is valid again is news.
  const { _id: __, ...said } = (own?.isOff ? undefined : own) ?? earlier[0] ?? { ...NOTHING, _id: "" };
  const _id = own?._id;
  const lists: Record<string, readonly Entry[]> = { ...said.lists };
  for (const note of earlier)
    for (const [list, entries] of Object.entries(note.lists)) {
      const known = new Set(lists[list]?.map(([, id]) => id));
      lists[list] = [...(lists[list] ?? []), ...entries.filter(([, id]) => !known.has(id))];
    }
  const others = [...elsewhere, ...present].filter(({ isOff }) => !isOff);
  return { ...said, isOff: own?.isOff, lists, ...(_id !== undefined && { _id }), others, earlier };
}

/** Whether a list means a record by another of its rows as well. */
export const isInOtherRow = (
  record: Readonly<{ _id: string }>,
  key: string,
  context: ImportContext,
): boolean => recall(record, key, context).others.some(({ source }) => source === context.source);

/**
 * Whether a list has another row that means a record, and has not called that off. A missing row says nothing, unless the list
 * knows the record by a new key: then it is the one of before.
 */
export function isKeptByOther(recordId: string, key: string, context: ImportContext): boolean {
  const isKnown = noteAt(key, context) !== undefined;
  return lastImports
    .find({ recordId, source: context.source })
    .fetch()
    .some(
      (note) =>
        note.key.toLowerCase() !== key.toLowerCase() &&
        !note.isOff &&
        !(isKnown ? hasLeft(note) : isEarlier(note, key, context)),
    );
}

/** All that a list has said. */
export const statementsOf = (list: List): readonly LastImport[] => lastImports.find(scopeOf(list)).fetch();

const isHere = (_id: string, { collectionName }: ImportContext): boolean =>
  getCollection(collectionName).findOne({ _id, removedAt: null }) !== undefined;

/** Leaves a key to another record. Whoever had it is still known by their words: they may stand in another row. */
function leaveKey(key: string, recordId: string, context: ImportContext): void {
  const note = noteAt(key, context);
  if (!note || note.recordId === recordId) return;
  const last = lastImports.findOne({ ...scopeOf(context), recordId: note.recordId, key: LEFT + key });
  if (last) lastImports.remove(last._id);
  if (note.isOff || !isHere(note.recordId, context)) lastImports.remove(note._id);
  else lastImports.update(note._id, { $set: { key: LEFT + key } });
}

/** Notes what a list has said and brought of a record, of which `before` was known. */
export function remember(
  recordId: string,
  news: Partial<Statement> & Pick<Statement, "key">,
  memory: Memory,
  context: ImportContext,
): void {
  const { _id, earlier } = memory;
  const before = omit(memory, "_id", "earlier", "others");
  for (const note of earlier) lastImports.remove(note._id);
  if (_id === undefined) {
    leaveKey(news.key, recordId, context);
    const said = { ...NOTHING, ...omit(before, "isOff", "isMissing"), ...news };
    lastImports.insert({ ...said, ...scopeOf(context), recordId });
    return;
  }
  if (!equals(pick(before, Object.keys(news)), news)) lastImports.update(_id, { $set: news });
  if (before.isOff || before.isMissing) lastImports.update(_id, { $unset: { isOff: "", isMissing: "" } });
}

/** Notes that a list has called something off, and what that was, if it was there. */
export function noteOff(row: Row, recordId = "", context: ImportContext): void {
  const key = keyOf(row, context);
  const note = noteAt(key, context);
  const words = wordsIn(row, context.kind);
  if (note?.isOff && !isOtherAltogether(words, note.words)) return;
  if (note) lastImports.remove(note._id);
  const said = note?.recordId === recordId ? note : { ...NOTHING, words };
  const { words: known, values, lists } = said;
  lastImports.insert({
    ...NOTHING,
    ...scopeOf(context),
    recordId,
    key,
    words: known,
    values,
    lists,
    isOff: true,
  });
}

/** Whether a list still has a talk as a part of a session. A row without such a column says nothing of it. */
export function isPartOf(
  sessionId: string,
  { source, key, lists }: LastImport,
  context: ImportContext,
): boolean {
  const [named] = lists[PARENT] ?? [];
  const row = source === context.source ? context.sheet.find(key)?.row : undefined;
  const now = row && (row.emptied.includes(PARENT) ? "" : nameIn(row, PARENT));
  return named?.[1] === sessionId && (now === undefined || now === named[0]);
}

/** What went together with something else that the list has called off, comes with it again, also by the lists that say so. */
export function noteGoneWith(recordId: string, sessionId: string, context: ImportContext): void {
  for (const note of lastImports.find({ recordId }).fetch())
    if (note.source === context.source || isPartOf(sessionId, note, context))
      lastImports.update(note._id, { $set: { isOff: true } });
}

/** Leaves it to the other lists to bring again what they say of fields that this one has emptied. */
export function leaveToOthers(fields: readonly string[], { others }: Memory): void {
  for (const { _id, values, lists } of others)
    if (fields.some((field) => values[field] ?? lists[field]))
      lastImports.update(_id, { $set: { values: omit(values, fields), lists: omit(lists, fields) } });
}

/** A row as far as it says something else than at the last import. */
export type News = Readonly<{
  row: Row;
  /** All that it says. */
  told: Row;
  key: string;
  /** The fields that it has emptied since, and that still hold what a file has brought. */
  cleared: readonly string[];
  /** What was changed here since, and stays so. */
  kept: readonly string[];
  before: Memory;
}>;

/** What the record holds of what a column fills. */
export const held = (record: unknown, field: string): string =>
  digest(get(record, storedNameOf(field)) ?? null);

const isNothing = (value: unknown): boolean => value === undefined || value === null || value === "";

export function newsOf(
  row: Row,
  existing: Readonly<{ _id: string }> | undefined,
  context: ImportContext,
): News {
  const key = keyOf(row, context);
  const before = recall(existing, key, context);
  const { values, others } = before;
  const said = digestValues(row);
  const isHeldAs = (brought: string | undefined, name: string): boolean =>
    brought !== undefined && brought === held(existing, name);
  /** What another list has said already is known here, but for what takes the place of this one's own. */
  const isKnownElsewhere = (name: string): boolean =>
    others.some((other) => other.values[name]?.[0] === said[name]) && !isHeldAs(values[name]?.[1], name);
  const isSaidAnew = (name: string): boolean =>
    said[name] === undefined ||
    context.overwrites(name) ||
    (said[name] !== values[name]?.[0] && !isKnownElsewhere(name));
  const hasNewTime = TIMES.some((name) => said[name] !== undefined && isSaidAnew(name));
  const isNews = (name: string): boolean => (TIMES.includes(name) ? hasNewTime : isSaidAnew(name));
  /** Where it is not known what a file has brought, nothing is cleared and nothing said. */
  const isAsBrought = (name: string): boolean => {
    const brought = values[name]?.[1];
    if (brought === undefined) return !row.emptied.includes(name);
    return context.protects(name) || isHeldAs(brought, name);
  };
  const isSaidElsewhere = (name: string): boolean =>
    others.some((other) => isHeldAs(other.values[name]?.[1], name));
  const fields = pickBy(row.fields, (_, name) => isNews(name));
  const known = [
    ...Object.keys(said).filter((name) => !isNews(name)),
    ...row.emptied.filter((name) => values[name] && !isNothing(get(existing, storedNameOf(name)))),
  ];
  const kept = known.filter((name) => !isAsBrought(name) && !isSaidElsewhere(name));
  return {
    row: { ...row, fields, days: row.days.filter(isNews) },
    told: row,
    key,
    cleared: known.filter(
      (name) =>
        row.emptied.includes(name) &&
        !kept.includes(name) &&
        !isSaidElsewhere(name) &&
        context.canClear(name, existing, row),
    ),
    kept,
    before,
  };
}

/** What is known of the values after a row, when the record is as it stands now. */
export function valuesAfter(
  { fields, days, emptied }: Row,
  { row: news, before }: News,
  _id: string,
  { collectionName }: ImportContext,
): LastImport["values"] {
  const said = digestValues({ fields, days });
  const isNews = (name: string): boolean => Object.hasOwn(news.fields, name);
  const isSame = Object.keys(said).every((name) => !isNews(name) && said[name] === before.values[name]?.[0]);
  if (isSame && emptied.length === 0) return before.values;
  const record = Object.keys(said).some(isNews) ? getCollection(collectionName).findOne(_id) : undefined;
  const told = mapValues(said, (digested, name): Said => {
    const known = [before, ...before.others].map(({ values }) => values[name]);
    const same = isNews(name) ? undefined : known.find((each) => each?.[0] === digested);
    return same ?? [digested, held(record, name)];
  });
  return { ...omit(before.values, emptied), ...told };
}

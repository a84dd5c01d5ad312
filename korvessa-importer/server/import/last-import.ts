import { createHash } from "node:crypto";
import {
  type LastImport,
  lastImports,
  type Said,
} from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { storedNameOf } from "korvessa-importer/server/import/fields";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { equals, type Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { attempt, get, mapValues, omit, partition, pick, pickBy, uniq } from "korvessa-vendor/lodash";

const { IMPORT_JOBS, IMPORT_RUN_LOGS, IMPORT_RUNS } = COLLECTIONS_NAMES;

/** By these a record is found again. They are compared with it at each import. */
const IDENTITY = ["membership.externalId", "person.externalId", "externalId"];

/** Only together they say when a session takes place. */
const TIMES = ["startsAt", "endsAt", "duration"];

/** Another record, which comes and goes by itself. */
export const PARENT = "parentExternalId";

const LENGTH = 12;

export const digest = (value: unknown): string =>
  createHash("sha256")
    .update(JSON.stringify(value) ?? "")
    .digest("base64url")
    .slice(0, LENGTH);

/** What a row says of each value, as digests. */
export function digestValues({
  fields,
  days,
}: Pick<Row, "fields" | "days">): Readonly<Record<string, string>> {
  return mapValues(omit(fields, IDENTITY, PARENT), (value, name) =>
    digest(TIMES.includes(name) ? [value, days.includes(name)] : value),
  );
}

type Statement = Pick<LastImport, "key" | "names" | "values" | "lists" | "coming">;
export type Lists = LastImport["lists"];

/** What a list has said and brought of a record, and what the others have. `_id` is missing where it says it first. */
export type Memory = Statement & Readonly<{ _id?: string; others: readonly LastImport[] }>;

const NOTHING: Statement = { key: "", names: [], values: {}, lists: {}, coming: {} };

export function recall(
  record: Readonly<{ _id: string }> | undefined,
  { source }: Pick<ImportContext, "source">,
): Memory {
  const all = record ? lastImports.find({ recordId: record._id }).fetch() : [];
  // What is older than lists belongs to the one that comes first.
  const own = all.find((each) => each.source === source) ?? all.find((each) => each.source === "");
  return { ...(own ?? NOTHING), others: all.filter((each) => each !== own) };
}

/** What a row without an id is known by; nothing when it does not name it. */
export function ownNameOf(row: Row, { kind }: Pick<ImportContext, "kind">): string {
  if (kind === "people") return nameIn(row, "email")?.toLowerCase() ?? "";
  const name = nameIn(row, "name");
  const { startsAt } = row.fields;
  return name ? [name, startsAt instanceof Date ? startsAt.toISOString() : ""].join("|") : "";
}

/** By what a row is known again, when its record goes by another name here since. */
export function keyOf(row: Row, context: Pick<ImportContext, "kind">): string {
  const id = nameIn(row, "membership.externalId") ?? nameIn(row, "externalId");
  return id ? `#${id}` : ownNameOf(row, context);
}

/**
 * How other lists may call somebody: by the address that this one has of them, or by another id that they have or had in it.
 * Those that they have stand there as keys too. An emptied cell takes no address from their account, and none from here.
 */
export function namesAfter(row: Row, key: string, { key: last, names = [] }: Memory): readonly string[] {
  const known = names.filter((name) => !name.startsWith("#"));
  const [addresses, ids] = partition(known, (name) => name.includes("@"));
  const others = row.ids.slice(0, -1);
  const email = nameIn(row, "email")?.toLowerCase();
  const former = last !== key && last.startsWith("#") ? [last.slice(1)] : [];
  const keys = others.map((id) => `#${id}`);
  return uniq([...ids, ...former, ...others, ...keys, ...(email ? [email] : addresses)]);
}

/** So many records are read at a stretch. */
const AT_ONCE = 100;

/** All that a list has said, some records at a time. */
export async function* statementsOf(
  source: string,
  { community, kind }: Pick<ImportContext, "community" | "kind">,
): AsyncIterable<readonly LastImport[]> {
  const scope = { communityId: community._id, kind, source };
  for (let last: string | undefined; ;) {
    const selector = last === undefined ? scope : { ...scope, key: { $gt: last } };
    const some = lastImports.find(selector, { sort: { key: 1 }, limit: AT_ONCE }).fetch();
    if (some.length === 0) return;
    yield some;
    last = some.at(-1)?.key;
    await othersTurn();
  }
}

/** The rows of a file, as far as they can be read, by all that they are known by. */
export async function rowsByKey(
  records: readonly Fields[],
  read: (record: Fields) => Row,
  context: Pick<ImportContext, "kind">,
): Promise<ReadonlyMap<string, Row>> {
  const rows = new Map<string, Row>();
  for (const [index, record] of records.entries()) {
    const row = attempt(read, record);
    if (!(row instanceof Error)) {
      rows.set(keyOf(row, context), row);
      for (const id of row.ids) if (!rows.has(`#${id}`)) rows.set(`#${id}`, row);
    }
    if (index % AT_ONCE === 0) await othersTurn();
  }
  return rows;
}

/** The id of the record that such a row has meant at the last import, in the same list or else in another. */
export function findKnown(
  row: Row,
  context: Pick<ImportContext, "community" | "kind" | "source">,
): string | undefined {
  const { community, kind, source } = context;
  const known = lastImports.find({ communityId: community._id, kind, key: keyOf(row, context) }).fetch();
  return (known.find((each) => each.source === source) ?? known[0])?.recordId;
}

const keysOf = (row: Row, context: Pick<ImportContext, "kind">): readonly string[] =>
  uniq([keyOf(row, context), ...row.ids.map((id) => `#${id}`)]);

/** What a list has said of those whom it has named by an id of a row. Several can share one. */
export function saidOf(
  row: Row,
  { community, kind, source }: Pick<ImportContext, "community" | "kind" | "source">,
): readonly LastImport[] {
  const list = { communityId: community._id, kind, source: { $in: [source, ""] } };
  const keys = { $in: keysOf(row, { kind }) };
  return [{ key: keys }, { names: keys }].flatMap((by) => lastImports.find({ ...list, ...by }).fetch());
}

/** What a list has said of those who have the address of a row there. */
export function saidByAddress(
  row: Row,
  { community, kind, source }: Pick<ImportContext, "community" | "kind" | "source">,
): readonly LastImport[] {
  const names = nameIn(row, "email")?.toLowerCase();
  return names ? lastImports.find({ communityId: community._id, kind, source, names }).fetch() : [];
}

/** Of what is not there: what a list calls off itself, and what it has said of that which another list has called off. */
export type Gone = "called off" | "called off elsewhere";

type List = Pick<ImportContext, "community" | "kind" | "source">;

/** Notes of it are a kind of their own: they say nothing of the records. No address outlives its owner. */
const noteOf = (gone: Gone, key: string, { community, kind, source }: List) => ({
  communityId: community._id,
  kind: `${kind} ${gone}`,
  source,
  key: digest(key),
});

/** What a list has noted of one or the other. */
const notesOf = (gone: Gone, { community, kind, source }: List): readonly LastImport[] =>
  lastImports.find({ communityId: community._id, kind: `${kind} ${gone}`, source }).fetch();

/** How much the list has called off, or how much of that rows are about. */
export function countCalledOff(list: List, rows?: ReadonlyMap<string, Row>): number {
  const notes = notesOf("called off", list);
  if (!rows) return notes.length;
  const keys = new Set([...rows.keys()].map(digest));
  return notes.filter(({ key }) => keys.has(key)).length;
}

function removeNote(gone: Gone, key: string, list: List): void {
  const note = lastImports.findOne(noteOf(gone, key, list));
  if (note) lastImports.remove(note._id);
}

/** Whether a row says nothing else than its list has before, as far as both say anything. */
function saysTheSame(row: Row, known: LastImport | undefined): boolean {
  if (!known) return false;
  const said = digestValues(row);
  const isSame = ([name, [before]]: readonly [string, Said]): boolean =>
    said[name] === undefined ? !row.emptied.includes(name) : said[name] === before;
  return Object.entries(known.values).every(isSame);
}

/** Whether another list has called off what a row names, and the row says nothing new of it. */
export const isOffElsewhere = (row: Row, context: ImportContext): boolean =>
  keysOf(row, context).some((key) =>
    saysTheSame(row, lastImports.findOne(noteOf("called off elsewhere", key, context))),
  );

/** What a list has said of those whom it has named by an id of a row, also of who is no longer there. */
export const saidBefore = (row: Row, context: ImportContext): readonly LastImport[] => [
  ...saidOf(row, context),
  ...keysOf(row, context).flatMap(
    (key) => lastImports.findOne(noteOf("called off elsewhere", key, context)) ?? [],
  ),
];

/** For all lists: what one has said of whoever had an id. */
const ownerOf = (key: string, { community, kind }: Pick<ImportContext, "community" | "kind">) =>
  noteOf("called off elsewhere", key, { community, kind, source: "" });

/** Notes who has had an id that goes to others, or will: lists from before still have them by it. */
export function noteFormerOwner(
  { key, names = [], values }: Pick<Statement, "key" | "names" | "values">,
  context: Pick<ImportContext, "community" | "kind">,
): void {
  if (context.kind !== "people" || !key.startsWith("#")) return;
  const note = ownerOf(key, context);
  const addresses = names.filter((name) => name.includes("@")).map(digest);
  const isKnown = lastImports
    .find(note)
    .fetch()
    .some((known) => equals(known.values, values));
  if (!isKnown) lastImports.insert({ ...NOTHING, recordId: "", ...note, names: addresses, values });
}

/** What is known of those who have had the id of a row. */
export const findFormerOwners = (row: Row, context: ImportContext): readonly LastImport[] =>
  lastImports.find(ownerOf(keyOf(row, context), context)).fetch();

/** Whether a row says nothing new of what its list has brought. */
export const isOldNews = (row: Row, context: ImportContext): boolean =>
  saidOf(row, context).some((known) => saysTheSame(row, known));

/** Notes what a list has said and brought of a record, of which `before` was known. */
export function remember(
  recordId: string,
  news: Partial<Statement> & Pick<Statement, "key">,
  before: Memory,
  context: Pick<ImportContext, "community" | "kind" | "source">,
): void {
  const { kind, source } = context;
  const communityId = context.community._id;
  const next = { kind, source, ...news };
  removeNote("called off", news.key, context);
  // By another id than before the list may take over somebody else's.
  if (before.key !== news.key) {
    removeNote("called off elsewhere", news.key, context);
    noteFormerOwner(before, context);
  }
  if (before._id === undefined) {
    // What was taken out by hand has come back as another record, or somebody else has its id.
    for (const last of lastImports.find({ communityId, kind, source, key: news.key }).fetch()) {
      noteFormerOwner(last, context);
      lastImports.remove(last._id);
    }
    lastImports.insert({ ...NOTHING, recordId, communityId, ...next });
  } else if (!equals(pick(before, Object.keys(next)), next)) lastImports.update(before._id, { $set: next });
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
  const before = recall(existing, context);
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
    key: keyOf(row, context),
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

/** Whether a list has named a record the last time; of a feed it is so, since that names only what has changed. */
function isInLast({ source, recordId, communityId }: LastImport): boolean {
  const files = getCollection(IMPORT_JOBS).find({ communityId, "fileInfo.source": source });
  const importJobId = { $in: files.map(({ _id }) => _id) };
  const completed = { importJobId, completedAt: { $exists: true } };
  const run = getCollection(IMPORT_RUNS).findOne(completed, { sort: { ranAt: -1 }, fields: { _id: 1 } });
  const named = { importRunId: run?._id, communityId, linkToEntity: recordId };
  return !run || getCollection(IMPORT_RUN_LOGS).findOne(named) !== undefined;
}

/** Forgets a record that a list has called off. What the others say of it already does not bring it back. */
export function forget(recordId: string, context: ImportContext): void {
  for (const said of lastImports.find({ recordId }).fetch()) {
    noteFormerOwner(said, context);
    const kind = `${said.kind} ${"called off elsewhere" satisfies Gone}`;
    const note = { ...NOTHING, recordId: "", kind, key: digest(said.key), values: said.values };
    if ([context.source, ""].includes(said.source) || !isInLast(said)) lastImports.remove(said._id);
    else lastImports.update(said._id, { $set: note });
  }
}

const isHere = ({ recordId }: LastImport, { collectionName }: ImportContext): boolean =>
  getCollection(collectionName).findOne({ _id: recordId, removedAt: null }) !== undefined;

/** What was taken out here, and is called off by the list too, is news when the list names it again. */
export function forgetGone(row: Row, context: ImportContext): void {
  for (const known of saidOf(row, context)) {
    const isMeant = known.key === keyOf(row, context) || saysTheSame(row, known);
    if (isMeant && !isHere(known, context)) lastImports.remove(known._id);
  }
}

/** What was taken out here before a list has called it off comes back by no other one that says nothing new of it. */
export function forgetCalledOff(row: Row, context: ImportContext): void {
  const { community, kind } = context;
  const named = lastImports.find({ communityId: community._id, kind, key: keyOf(row, context) }).fetch();
  for (const known of named) if (!isHere(known, context)) forget(known.recordId, context);
  forgetGone(row, context);
}

/** What a list no longer names is news as well when it does so again. Of some it names only what has changed. */
export async function forgetUnnamed(
  gone: Gone,
  named: readonly Fields[],
  changed: readonly Fields[] | undefined,
  read: (record: Fields) => Row,
  list: List,
): Promise<void> {
  const notes = notesOf(gone, list);
  if (notes.length === 0) return;
  const namedIn = async (records: readonly Fields[]): Promise<ReadonlySet<string>> =>
    new Set([...(await rowsByKey(records, read, list)).keys()].map(digest));
  const stays = await namedIn(named);
  const goes = changed && (await namedIn(changed));
  for (const { _id, key } of notes) if (!stays.has(key) && (goes?.has(key) ?? true)) lastImports.remove(_id);
}

/** By these fields people are told apart. */
export const WHO = ["firstName", "lastName", "email"];

/** Whether a row means somebody else by an id than was said before: of what both say of them nothing is the same. */
export function isOfAnother(row: Row, { values }: LastImport): boolean {
  const said = digestValues(row);
  const both = WHO.filter((name) => said[name] !== undefined && values[name] !== undefined);
  return both.length > 0 && both.every((name) => said[name] !== values[name]?.[0]);
}

/**
 * Notes that a list has called something off, and which record that was, if any: that counts once, and not each time that
 * the list comes.
 */
export function noteCalledOff(
  row: Row,
  record: Readonly<{ _id: string }> | undefined,
  context: ImportContext,
): void {
  const key = keyOf(row, context);
  const note = noteOf("called off", key, context);
  const names = record ? [record._id] : [];
  const known = lastImports.findOne(note);
  if (!key || (known && !isOfAnother(row, known))) return;
  if (known) lastImports.remove(known._id);
  const values = mapValues(digestValues(row), (said): Said => [said]);
  lastImports.insert({ ...NOTHING, recordId: "", ...note, names, values });
}

/** Whether what a row brings was here until its list has called it off. */
export const wasCalledOff = (row: Row, context: ImportContext): boolean =>
  Boolean(lastImports.findOne(noteOf("called off", keyOf(row, context), context))?.names?.length);

/**
 * Whether a record is there again since it was called off: another list has brought it, or people themselves. A list that
 * has not named it since says nothing new by that, even where it was another one that has called it off.
 */
export function isBackAgain(row: Row, record: Readonly<{ _id: string }>, context: ImportContext): boolean {
  const { _id, others } = recall(record, context);
  const { source, ...byAny } = noteOf("called off", keyOf(row, context), context);
  const notes = lastImports.find(byAny).fetch();
  // Systems forget the names of those who have cancelled: then the row is about nobody whom other lists have here.
  const isNobodys = others.length > 0 && others.every((other) => isOfAnother(row, other));
  const wasOff = notes.filter((note) => isNobodys || !isOfAnother(row, note));
  return _id === undefined
    ? wasOff.length > 0
    : others.length > 0 && wasOff.some((note) => note.source === source);
}

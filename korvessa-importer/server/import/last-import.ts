import { createHash } from "node:crypto";
import {
  type LastImport,
  lastImports,
  type Said,
} from "korvessa-collections/collections/data-import/last-imports";
import type Community from "korvessa-collections/models/communities/community";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { storedNameOf } from "korvessa-importer/server/import/fields";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { equals, type Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";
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
 * Those that they have stand there as keys too.
 */
export function namesAfter(row: Row, key: string, { key: last, names = [] }: Memory): readonly string[] {
  const known = names.filter((name) => !name.startsWith("#"));
  const [addresses, ids] = partition(known, (name) => name.includes("@"));
  const others = row.ids.slice(0, -1);
  const email = nameIn(row, "email")?.toLowerCase();
  const isTold = email !== undefined || row.emptied.includes("email");
  const former = last !== key && last.startsWith("#") ? [last.slice(1)] : [];
  const keys = others.map((id) => `#${id}`);
  return uniq([...ids, ...former, ...others, ...keys, ...(isTold ? [email ?? []].flat() : addresses)]);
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

/** Whether a list has told of anything that is still there. */
export const hasBrought = ({
  community,
  kind,
  source,
}: Pick<ImportContext, "community" | "kind" | "source">): boolean =>
  lastImports.findOne({ communityId: community._id, kind, source }) !== undefined;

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

/** Whether a list says of a record nothing else than when it brought it, as far as it said anything then. */
export function saysTheSame(row: Row, { community, kind, source }: ImportContext): boolean {
  const key = keyOf(row, { kind });
  const sources = { $in: [source, ""] };
  const known = lastImports.findOne({ communityId: community._id, kind, source: sources, key });
  const said = digestValues(row);
  return (
    Object.entries(known?.values ?? {}).every(([name, [before]]) => said[name] === before) && Boolean(known)
  );
}

/** A row that calls something off, as a kind of its own: it says nothing of the records. No address outlives its owner. */
const callingOff = (
  key: string,
  { community, kind, source }: Pick<ImportContext, "community" | "kind" | "source">,
) => ({ communityId: community._id, kind: `${kind} called off`, source, key: digest(key) });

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
  // The list has called it off until now.
  const off = lastImports.findOne(callingOff(news.key, context));
  if (off) lastImports.remove(off._id);
  if (before._id === undefined) {
    // A record that was taken out by hand has come back as another one.
    lastImports.remove({ communityId, kind, source, key: news.key });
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

/** Forgets a record that was taken out. Only other feeds remember it: they come by themselves, and would bring it again. */
export function forget(recordId: string, { community, source }: ImportContext): void {
  const feeds = { communityId: community._id, dataSource: IMPORT_JOB_DATA_SOURCES.DATA_FEED };
  const others = getCollection(IMPORT_JOBS).find({ ...feeds, _id: { $ne: source } });
  lastImports.remove({ recordId, source: { $nin: others.map(({ _id }) => _id) } });
  // Their addresses go with people all the same.
  lastImports.update({ recordId }, { $set: { names: [] } }, { multi: true });
}

/** What was taken out here, and is called off by the list too, is news when the list names it again. */
export function forgetGone(row: Row, { community, collectionName, kind, source }: ImportContext): void {
  const said = { communityId: community._id, kind, source, key: keyOf(row, { kind }) };
  const known = lastImports.findOne(said);
  const records = getCollection(collectionName);
  if (known && !records.findOne({ _id: known.recordId, removedAt: null })) lastImports.remove(known._id);
}

/** Notes that a list has called something off: that counts once, and not each time that the list comes. */
export function noteCalledOff(row: Row, context: ImportContext): void {
  const key = keyOf(row, context);
  const said = callingOff(key, context);
  if (key && !lastImports.findOne(said)) lastImports.insert({ ...NOTHING, recordId: "", ...said });
}

/** Whether a record is there again since this list has called it off: another one has brought it, or people themselves. */
export function isBackAgain(row: Row, record: Readonly<{ _id: string }>, context: ImportContext): boolean {
  const { _id, others } = recall(record, context);
  const isOnlyOwn = _id !== undefined && others.length === 0;
  return !isOnlyOwn && lastImports.findOne(callingOff(keyOf(row, context), context)) !== undefined;
}

/** When the files of a list were imported, the newest first. Each is a job of its own. */
function runsOf(source: string, { _id: communityId }: Community) {
  const files = getCollection(IMPORT_JOBS).find({ communityId, "fileInfo.source": source });
  const importJobId = { $in: files.map(({ _id }) => _id) };
  return getCollection(IMPORT_RUNS)
    .find({ importJobId }, { sort: { ranAt: -1 }, fields: { ranAt: 1, completedAt: 1 } })
    .fetch();
}

/**
 * Whether another list names a record that has come since this one's last time, and before it too. It comes again and
 * again, and would bring the record back without its seats; a file that came once does not.
 */
export function isListedSince(record: Readonly<{ _id: string }>, context: ImportContext): boolean {
  const { community, source } = context;
  const { others } = recall(record, context);
  const last = others.length > 0 ? runsOf(source, community)[1]?.ranAt : undefined;
  // Only files have such runs. A feed tells of who has cancelled as soon as they have.
  if (!last) return false;
  return others.some((other) => {
    const run = runsOf(other.source, community).find(({ completedAt }) => completedAt);
    const named = { communityId: community._id, linkToEntity: record._id, removed: false };
    const before = { communityId: community._id, "fileInfo.source": other.source, createdAt: { $lt: last } };
    return (
      run?.ranAt !== undefined &&
      run.ranAt > last &&
      getCollection(IMPORT_JOBS).findOne(before) !== undefined &&
      getCollection(IMPORT_RUN_LOGS).findOne({ ...named, importRunId: run._id }) !== undefined
    );
  });
}

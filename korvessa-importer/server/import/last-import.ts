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
import { get, mapValues, omit, pick, pickBy } from "korvessa-vendor/lodash";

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
  const times = TIMES.map((name) => fields[name]);
  return mapValues(omit(fields, IDENTITY, PARENT), (value, name) =>
    digest(TIMES.includes(name) ? [times, days] : value),
  );
}

/** `_id` is missing where no import has brought the record yet. */
export type Memory = Partial<Pick<LastImport, "_id">> & Omit<LastImport, "_id" | "communityId" | "kind">;
export type Lists = LastImport["lists"];

const NOTHING: Memory = { key: "", values: {}, lists: {} };

export const recall = (record: Readonly<{ _id: string }> | undefined): Memory =>
  (record && lastImports.findOne(record._id)) ?? NOTHING;

/** By what a row without an id is known again, when its record goes by another name here since. */
export function keyOf(row: Row, { kind }: Pick<ImportContext, "kind">): string {
  const id = nameIn(row, "membership.externalId") ?? nameIn(row, "externalId");
  if (id) return `#${id}`;
  if (kind === "people") return nameIn(row, "email")?.toLowerCase() ?? "";
  const { startsAt } = row.fields;
  return [nameIn(row, "name"), startsAt instanceof Date ? startsAt.toISOString() : ""].join("|");
}

/** The id of the record that such a row has meant at the last import. */
export function findKnown(row: Row, context: Pick<ImportContext, "community" | "kind">): string | undefined {
  const { community, kind } = context;
  return lastImports.findOne({ communityId: community._id, kind, key: keyOf(row, context) })?._id;
}

/** Notes what a file has said and brought of a record, of which `before` was known. */
export function remember(
  _id: string,
  memory: Omit<Memory, "_id">,
  before: Memory,
  { community: { _id: communityId }, kind }: Pick<ImportContext, "community" | "kind">,
): void {
  const next = { kind, isUnfinished: false, ...memory };
  if (before._id === undefined) {
    // A record that was taken out by hand has come back as another one.
    lastImports.remove({ communityId, kind, key: memory.key });
    lastImports.insert({ _id, communityId, ...next });
  } else if (!equals(pick(before, Object.keys(next)), next)) lastImports.update(_id, { $set: next });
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
  const before = recall(existing);
  const { values } = before;
  const said = digestValues(row);
  const isNews = (name: string): boolean =>
    said[name] === undefined || said[name] !== values[name]?.[0] || context.overwrites(name);
  /** Where it is not known what a file has brought, nothing is cleared and nothing said. */
  const isAsBrought = (name: string): boolean => {
    const brought = values[name]?.[1];
    if (brought === undefined) return !row.emptied.includes(name);
    return context.protects(name) || brought === held(existing, name);
  };
  const fields = pickBy(row.fields, (_, name) => isNews(name));
  const known = [
    ...Object.keys(said).filter((name) => !isNews(name)),
    ...row.emptied.filter((name) => values[name] && !isNothing(get(existing, storedNameOf(name)))),
  ];
  const kept = known.filter((name) => !isAsBrought(name));
  return {
    row: { ...row, fields, days: row.days.filter(isNews) },
    key: keyOf(row, context),
    cleared: known.filter(
      (name) => row.emptied.includes(name) && !kept.includes(name) && context.canClear(name, existing, row),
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
  const isSame = Object.keys(said).every((name) => !Object.hasOwn(news.fields, name));
  if (isSame && emptied.length === 0) return before.values;
  const record = isSame ? undefined : getCollection(collectionName).findOne(_id);
  const told = mapValues(said, (digested, name): Said => {
    const known = before.values[name];
    return known && !Object.hasOwn(news.fields, name) ? known : [digested, held(record, name)];
  });
  return { ...omit(before.values, emptied), ...told };
}

/** Notes that a record holds something else for a column, which is still what the file has brought. */
export function noteHeld(_id: string, field: string, value: Fields): void {
  const last = lastImports.findOne(_id);
  const said = last?.values[field];
  if (!said) return;
  lastImports.update(_id, { $set: { values: { ...last.values, [field]: [said[0], digest(value)] } } });
}

/** Forgets a record that has gone. */
export const forget = (_id: string): void => void lastImports.remove(_id);

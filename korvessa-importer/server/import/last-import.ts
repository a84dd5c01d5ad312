import { createHash } from "node:crypto";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { storedNameOf } from "korvessa-importer/server/import/fields";
import { findPeopleIds, findSessionByOutsideId, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { equals } from "korvessa-platform/ejson";
import { mapValues, omit, pickBy, sortBy } from "korvessa-vendor/lodash";

/** By the names of what they fill. */
type Digests = Readonly<Record<string, string>>;

/**
 * What the last import has brought of each record. What is the same again stays out: members and organisers may have
 * changed it here since.
 */
const lastImports = new DocumentCollection<Readonly<{ _id: string; communityId: string; digests: Digests }>>(
  "last-imports",
  { indexes: { value: [["communityId"]] } },
);

/** By these a record is found again. */
const IDENTITY = ["membership.externalId", "person.externalId", "externalId", "email"];

/** Only together they say when a session takes place. */
const TIMES = ["startsAt", "endsAt", "duration"];

const PARENT = "parentExternalId";

const LENGTH = 12;

const digest = (value: unknown): string =>
  createHash("sha256").update(JSON.stringify(value)).digest("base64url").slice(0, LENGTH);

/** The values of a row itself. */
export function digestValues({ fields, labels, days }: Row): Digests {
  const times = TIMES.map((name) => fields[name]);
  const values = mapValues(omit(fields, IDENTITY, PARENT), (value, name) =>
    digest(TIMES.includes(name) ? [times, days] : value),
  );
  const names = Object.entries(labels).map(([set, all]) => [`labels.${set}`, digest(sortBy(all))]);
  return { ...values, ...Object.fromEntries(names) };
}

/** Whom and what a row names, as far as it is there: what is missing yet comes with a later import of the same row. */
function digestReferences(row: Row, context: ImportContext): Digests {
  const people = Object.entries(row.people).map(([role, known]) => [
    `people.${role}`,
    // A list of changes takes nobody off: the same people in a whole list may.
    digest([findPeopleIds(known, context), context.isPartial]),
  ]);
  const parent = findSessionByOutsideId(nameIn(row, PARENT), context);
  return { ...Object.fromEntries(people), ...(parent && { [PARENT]: digest(parent._id) }) };
}

/** A row as far as it says something else than at the last import. */
export type News = Readonly<{
  row: Row;
  /** What was changed here since, and stays so. */
  kept: readonly string[];
  values: Digests;
  references: Digests;
}>;

export function newsOf(
  row: Row,
  existing: Readonly<{ _id: string }> | undefined,
  context: ImportContext,
): News {
  const values = digestValues(row);
  const references = digestReferences(row, context);
  const last = existing ? lastImports.findOne(existing._id)?.digests : undefined;
  if (!last) return { row, kept: [], values, references };
  const known = pickBy(
    { ...values, ...references },
    (value, name) => last[name] === value && !context.overwrites(name),
  );
  const isNews = (name: string): boolean => !Object.hasOwn(known, name);
  const news = {
    fields: pickBy(row.fields, (_, name) => isNews(name)),
    labels: pickBy(row.labels, (_, set) => isNews(`labels.${set}`)),
    people: pickBy(row.people, (_, role) => isNews(`people.${role}`)),
    days: row.days.filter(isNews),
  };
  const old = pickBy(row.fields, (_, name) => !isNews(name) && storedNameOf(name) === name);
  return { row: news, kept: Object.keys(context.changes(old, existing)), values, references };
}

/** Notes what an import has brought of a record. Of a new one nothing else is known. */
export function noteImport(
  _id: string,
  brought: Digests,
  { community: { _id: communityId } }: Pick<ImportContext, "community">,
  { isNew = false } = {},
): void {
  const last = lastImports.findOne(_id)?.digests;
  const digests = isNew ? brought : { ...last, ...brought };
  if (equals(last, digests)) return;
  if (last) lastImports.update({ _id, communityId }, { $set: { digests } });
  else lastImports.insert({ _id, communityId, digests });
}

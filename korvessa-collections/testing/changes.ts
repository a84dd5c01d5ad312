import type { Document } from "korvessa-platform/documents/types";
import { equals } from "korvessa-platform/ejson";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Documents = ReadonlyMap<string, Document>;
type Contents = ReadonlyMap<string, Documents>;

/** What every write leaves. */
const STAMPS = ["updatedAt", "env"];

function read(): Contents {
  const tables = allCollections().flatMap(({ _name, table }) => {
    if (!_name) return [];
    return [
      [_name, new Map(table.find({ selector: {} }).map((document) => [document._id, document]))] as const,
    ];
  });
  return new Map(tables);
}

const NAMES = ["name", "firstName", "type", "activity"];

const isName = (value: unknown): value is string => typeof value === "string" && value !== "";

/** A document as people speak of it: by its name, else by that of the person to whom it belongs. */
function called(document: Document, { people }: Readonly<{ people: Documents | undefined }>): string {
  const person = people?.get(String(document["personId"]));
  const bearers = person ? [document, person] : [document];
  return bearers.flatMap((bearer) => NAMES.map((field) => bearer[field])).find(isName) ?? "one";
}

/** The fields that differ, those inside an object by their path. */
function changedFields(before: Document, after: Document): string[] {
  const names = new Set([...Object.keys(before), ...Object.keys(after)]);
  return [...names].filter((name) => !STAMPS.includes(name) && !equals(before[name], after[name]));
}

/** "+ Keynote", "- Keynote", or "Keynote: capacity, startsAt". */
function difference(before: Contents, after: Contents): Readonly<Record<string, string[]>> {
  const people = before.get(COLLECTIONS_NAMES.PEOPLE);
  const nameOf = (document: Document): string => called(document, { people });
  const lines = [...after].flatMap(([collection, documents]) => {
    const known = before.get(collection) ?? new Map<string, Document>();
    const gone = [...known].flatMap(([id, document]) => (documents.has(id) ? [] : [`- ${nameOf(document)}`]));
    const others = [...documents].flatMap(([id, document]) => {
      const earlier = known.get(id);
      if (!earlier) return [`+ ${nameOf(document)}`];
      const fields = changedFields(earlier, document);
      return fields.length > 0 ? [`${nameOf(document)}: ${fields.toSorted().join(", ")}`] : [];
    });
    const all = [...gone, ...others];
    return all.length > 0 ? [[collection, all.toSorted()] as const] : [];
  });
  return Object.fromEntries(lines);
}

/** Tells what a piece of work changes in the whole store, collection by collection, and what follows right after it. */
export async function changesBy(work: () => unknown): Promise<Readonly<Record<string, string[]>>> {
  const before = read();
  await work();
  await new Promise((resolve) => setImmediate(resolve));
  return difference(before, read());
}

import type { Entry } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import type { Lists, Memory } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { get, isEqual, uniq } from "korvessa-vendor/lodash";

/** Somebody or something that a list in a file names, as far as it is there. */
export type Named = Readonly<{ name: string; id: string }>;

export type ListChange = Readonly<{
  came: readonly string[];
  gone: readonly string[];
  /** What is to be known at the next import. */
  entries: readonly Entry[];
}>;

/** Whom or what the other files and feeds name there. */
export const namedElsewhere = ({ others }: Memory, list: string): readonly Entry[] =>
  others.flatMap(({ lists }) => lists[list] ?? []);

/**
 * Whoever is new in a list comes, and whom an earlier file has brought goes once neither this one names them any more nor
 * another list. All others stay as they are here, whoever has added them or taken them off.
 */
export function compareList(
  before: readonly Entry[],
  elsewhere: readonly Entry[],
  now: readonly Named[],
  isHere: (id: string) => boolean,
): ListChange {
  const idsOf = (entries: readonly Entry[]): Set<string> => new Set(entries.map(([, id]) => id));
  const [known, kept, named] = [
    idsOf([...before, ...elsewhere]),
    idsOf(elsewhere),
    new Set(now.map(({ id }) => id)),
  ];
  const brought = idsOf([...before, ...elsewhere].filter(([, , isBrought]) => isBrought));
  const came = new Set([...named].filter((id) => !known.has(id) && !isHere(id)));
  const gone = before.flatMap(([, id, isBrought]) =>
    isBrought && !named.has(id) && !kept.has(id) ? id : [],
  );
  const entries = now.map(({ name, id }): Entry => [name, id, brought.has(id) || came.has(id)]);
  return { came: [...came], gone: uniq(gone), entries };
}

const textsOf = (value: unknown): string[] => (Array.isArray(value) ? value.map(String) : []);

/** Links and other texts of which a field holds several. While nobody changes them here, they have the file's order. */
export function textsAfter(
  lists: Row["lists"],
  existing: object | undefined,
  before: Memory,
  context: ImportContext,
): Readonly<{ fields: Fields; lists: Lists }> {
  const fields: Fields = {};
  const named: Record<string, readonly Entry[]> = {};
  for (const [field, texts] of Object.entries(lists)) {
    const present = textsOf(get(existing, field));
    const last = before.lists[field] ?? [];
    const elsewhere = namedElsewhere(before, field);
    // They are compared as they are stored: links get a scheme.
    const stored = textsOf(context.clean({ [field]: texts })[field]);
    const now = texts.map((name, place) => ({ name, id: stored[place] ?? name }));
    const { came, gone, entries } = compareList(last, elsewhere, now, (text) => present.includes(text));
    const isAsBrought = elsewhere.length === 0 && isEqual(present, uniq(last.map(([, text]) => text)));
    const isFile = isAsBrought || context.overwrites(field);
    const after = isFile ? uniq(stored) : [...present.filter((text) => !gone.includes(text)), ...came];
    named[field] = entries;
    if (!isEqual(after, present)) fields[field] = after;
  }
  return { fields, lists: named };
}

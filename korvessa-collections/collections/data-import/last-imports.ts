import { DocumentCollection } from "korvessa-platform/collection/collection";

/**
 * Whom or what a list in a file has named, and the record that was meant. What was there already by other ways was not
 * brought by the file, and is not taken off by it.
 */
export type Entry = readonly [name: string, id: string, isBrought: boolean];

/** Digests of a value as a file has it, and of what the record held after that. */
export type Said = readonly [file: string, here?: string];

export type LastImport = Readonly<{
  _id: string;
  communityId: string;
  recordId: string;
  /** The list that says it: a feed, or a file that comes again and again. It is unknown of what is older than lists. */
  source: string;
  /** What the records are, as the importer calls it. */
  kind: string;
  /** By this the file knows the record. */
  key: string;
  /** By these another list may mean it: the address that this one has, and the ids that it had before. */
  names?: readonly string[];
  /** By the names of the fields that columns fill. What a file leaves empty is absent. */
  values: Readonly<Record<string, Said>>;
  lists: Readonly<Record<string, readonly Entry[]>>;
  /** By the names of the lists, who is on their way: they count as brought, and may be missing yet. */
  coming?: Readonly<Record<string, readonly string[]>>;
}>;

/** What each list has said and brought of a record the last time. */
export const lastImports = new DocumentCollection<LastImport>("last-imports", {
  indexes: { value: [["recordId"], ["communityId", "kind", "key"]], list: ["names"] },
});

/**
 * Answers whether a list of people itself gives somebody a label. Nothing else does any more: it goes once no list names
 * it any longer.
 */
export function leaveToList(profileId: string, labelId: string): boolean {
  let isNamed = false;
  for (const { _id, lists } of lastImports.find({ recordId: profileId }).fetch()) {
    const set = Object.keys(lists).find((name) => lists[name]?.some(([, id]) => id === labelId));
    if (set === undefined) continue;
    isNamed = true;
    const entries = lists[set]?.map(([name, id, isBrought]) => [name, id, isBrought || id === labelId]);
    lastImports.update(_id, { $set: { lists: { ...lists, [set]: entries } } });
  }
  return isNamed;
}

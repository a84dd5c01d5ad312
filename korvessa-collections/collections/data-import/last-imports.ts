import { DocumentCollection } from "korvessa-platform/collection/collection";
import { hashEmail } from "korvessa-collections/collections/people/email-hash";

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
  /** Whom or what the list means. It stays when the record is gone: so it is known who was taken out. */
  recordId: string;
  /** The list that says it: a feed, or a file that comes again and again. */
  source: string;
  /** What the records are, as the importer calls it. */
  kind: string;
  /** By this the list knows the record: its id with "#" before it, or a digest of its address or name. */
  key: string;
  /** What the list calls it besides: digests of the address, the name and a session's start. No address outlives its owner. */
  words?: readonly string[];
  /** The address that their account has had after the list has named it. */
  address?: string;
  /** Whether the list has called it off. */
  isOff?: boolean;
  /** Whether the list has no row of it any more, and that was told. */
  isMissing?: boolean;
  /** By the names of the fields that columns fill. What a file leaves empty is absent. */
  values: Readonly<Record<string, Said>>;
  lists: Readonly<Record<string, readonly Entry[]>>;
  /** By the names of the lists, who is on their way: they count as brought, and may be missing yet. */
  coming?: Readonly<Record<string, readonly string[]>>;
}>;

/** What each list has said and brought the last time: a note for each of its rows. */
export const lastImports = new DocumentCollection<LastImport>("last-imports", {
  indexes: { value: [["recordId"], ["communityId", "kind", "key"]], list: ["words"] },
});

/** Stands before an address among the words of a note. */
const ADDRESS = "@";
export const addressWord = (address: string): string => ADDRESS + hashEmail(address);
export const isAddressWord = (word: string): boolean => word.startsWith(ADDRESS);

/** How an id is the key of a note. */
export const idKey = (id: string): string => `#${id}`;

/** What all lists say of those whom they call by an id or an address, but for whom they have called off. */
export const findCalled = (
  called: Readonly<{ key: string }> | Readonly<{ words: string }>,
  communityId: string,
  kind: string,
): readonly LastImport[] =>
  lastImports
    .find({ communityId, kind, ...called })
    .fetch()
    .filter(({ isOff }) => !isOff);

/**
 * Answers whether a list of people itself gives somebody a label. Nothing else does any more: it goes once no list names
 * it any longer.
 */
export function leaveToList(profileId: string, labelId: string): boolean {
  let isNamed = false;
  for (const { _id, lists, isOff } of lastImports.find({ recordId: profileId }).fetch()) {
    const set = isOff
      ? undefined
      : Object.keys(lists).find((name) => lists[name]?.some(([, id]) => id === labelId));
    if (set === undefined) continue;
    isNamed = true;
    const entries = lists[set]?.map(([name, id, isBrought]) => [name, id, isBrought || id === labelId]);
    lastImports.update(_id, { $set: { lists: { ...lists, [set]: entries } } });
  }
  return isNamed;
}

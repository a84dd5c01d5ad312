/** The texts or entries that a constant table holds. */
export type ValueOf<Table> = Table[keyof Table];

const isPlain = (value: unknown): value is object =>
  Array.isArray(value) ||
  (typeof value === "object" && value !== null && Object.getPrototypeOf(value) === Object.prototype);

/** A constant table: frozen down to its last entry, and typed with the very texts that stand in it. */
export function table<const Entries extends object>(entries: Entries): Entries {
  for (const entry of Object.values(entries)) {
    if (isPlain(entry) && !Object.isFrozen(entry)) table(entry);
  }
  return Object.freeze(entries);
}

/** A table in which every value equals its key. */
export function selfNamed<const Name extends string>(
  ...names: readonly Name[]
): { readonly [Key in Name]: Key };
export function selfNamed(...names: readonly string[]): Readonly<Record<string, string>> {
  return Object.freeze(Object.fromEntries(names.map((name) => [name, name])));
}

/** The names of a table's entries, in its order. */
export function keysOf<Entries extends object>(entries: Entries): readonly (keyof Entries & string)[];
export function keysOf(entries: object): readonly string[] {
  return Object.freeze(Object.keys(entries));
}

/** What stands in a table, in its order. */
export const valuesOf = <Value>(entries: Readonly<Record<string, Value>>): readonly Value[] =>
  Object.freeze(Object.values(entries));

/** The stored values of a table whose entries carry a `value` beside their display texts. */
export const storedValuesOf = <Value>(
  entries: Readonly<Record<string, { readonly value: Value }>>,
): readonly Value[] => Object.freeze(Object.values(entries).map((entry) => entry.value));

/** The entries of such a table by their stored value. A value from outside finds an entry or nothing. */
export function byValue<Entry extends { readonly value: string | number }>(
  entries: Readonly<Record<string, Entry>>,
): Readonly<Record<string, Entry>> {
  const found: Record<string, Entry> = Object.create(null);
  for (const entry of Object.values(entries)) found[entry.value] = entry;
  return Object.freeze(found);
}

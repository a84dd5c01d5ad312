import { groupBy, keyBy, mapValues } from "korvessa-vendor/lodash";

type Key = string | number;
type Identified = { _id: Key };

const idOf = (item: unknown): unknown =>
  typeof item === "object" && item !== null && "_id" in item ? item._id : item;

const textOf = (key: unknown): string => String(key);

/** The items by their key, which is their `_id` unless a key function is given; of equal ones the last stays. */
export function mapBy<Item extends Identified>(
  list: readonly Item[] | null | undefined,
): Record<string, Item>;
export function mapBy<Item>(
  list: readonly Item[] | null | undefined,
  keyOf: (item: Item) => unknown,
): Record<string, Item>;
export function mapBy<Item, Value>(
  list: readonly Item[] | null | undefined,
  keyOf: ((item: Item) => unknown) | undefined,
  valueOf: (item: Item) => Value,
): Record<string, Value>;
export function mapBy<Item>(
  list: readonly Item[] | null | undefined,
  keyOf: (item: Item) => unknown = idOf,
  valueOf?: (item: Item) => unknown,
): Record<string, unknown> {
  const items = keyBy(list ?? [], (item) => textOf(keyOf(item)));
  return valueOf ? mapValues(items, valueOf) : items;
}

/** A function that finds an item, or what the value function makes of it, by its key. */
export function createGetBy<Item extends Identified>(
  list: readonly Item[] | null | undefined,
): (key: Key) => Item | undefined;
export function createGetBy<Item>(
  list: readonly Item[] | null | undefined,
  keyOf: (item: Item) => unknown,
): (key: Key) => Item | undefined;
export function createGetBy<Item, Value>(
  list: readonly Item[] | null | undefined,
  keyOf: ((item: Item) => unknown) | undefined,
  valueOf: (item: Item) => Value,
): (key: Key) => Value | undefined;
export function createGetBy<Item>(
  list: readonly Item[] | null | undefined,
  keyOf: ((item: Item) => unknown) | undefined = idOf,
  valueOf: (item: Item) => unknown = (item) => item,
): (key: Key) => unknown {
  const items = new Map(Object.entries(mapBy(list, keyOf, valueOf)));
  return (key) => items.get(textOf(key));
}

/**
 * For each item's `_id` the document that it refers to. All are fetched at once; items without a reference
 * are left out.
 */
export function groupRelatedItemsByMainEntityId<Item extends Identified, Related extends Identified>(
  items: readonly Item[],
  relatedIdOf: (item: Item) => Related["_id"] | null | undefined,
  fetch: (ids: Related["_id"][]) => readonly Related[],
): Record<string, Related | undefined> {
  const references = items.flatMap((item) => {
    const relatedId = relatedIdOf(item);
    return relatedId ? [{ _id: item._id, relatedId }] : [];
  });
  const getRelated = createGetBy(fetch(references.map(({ relatedId }) => relatedId)));
  return mapBy(references, undefined, ({ relatedId }) => getRelated(relatedId));
}

/** For every key that an item lists the items that list it; the transform says under which key they stand. */
export function groupByArrayKey<Item>(
  list: readonly Item[] | null | undefined,
  keysOf: (item: Item) => readonly Key[] | null | undefined,
  transform: (key: Key) => Key | null | undefined = (key) => key,
): Record<string, Item[]> {
  const entries = (list ?? []).flatMap((item) =>
    (keysOf(item) ?? []).flatMap((listed) => {
      const key = listed ? transform(listed) : undefined;
      return key ? [{ key, item }] : [];
    }),
  );
  return mapValues(groupBy(entries, "key"), (found) => found.map(({ item }) => item));
}

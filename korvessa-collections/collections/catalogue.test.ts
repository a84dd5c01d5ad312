/*
 * Describes each stored collection as text and compares the whole with a snapshot file, so that a
 * change to layers, record class, indexes or withheld fields shows up as a difference. The helpers
 * read these facts from the live collection objects and from the index definitions. A second test
 * takes the sample documents through insert, update and remove.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import { StoredCollection } from "korvessa-collections/collections/helpers/stored";
import indexes from "korvessa-collections/indexes";
import { samplesByCollection } from "korvessa-schema/models/samples/all";
import { beforeEach, expect, test } from "vitest";

beforeEach(() => void testStore());

const collections = allCollections().filter((collection) => collection instanceof StoredCollection);

/** The layers of a collection from the innermost to the outermost, its own class last. */
function layersOf(collection: StoredCollection): string[] {
  // Walks up the prototype chain from the collection's own class and stops at StoredCollection.
  // Since each layer is put in front, the innermost ends up first.
  const layers: string[] = [];
  let layer: object = Object.getPrototypeOf(collection);
  while (layer.constructor !== StoredCollection) {
    // The first own property of a class prototype is its constructor, so the second is the first
    // method the layer defines; it tells the AroundMethod layers apart.
    const [, method] = Object.getOwnPropertyNames(layer);
    layers.unshift(layer.constructor.name.replace("AroundMethod", `Cached(${method})`));
    layer = Object.getPrototypeOf(layer);
  }
  return layers.filter((name) => name !== "");
}

function recordOf(collection: StoredCollection): string {
  // Object() turns a missing transform's undefined into a plain object, which is then reported as
  // "the document".
  const record = Object(collection._transform?.({ _id: "" }));
  return record.constructor === Object ? "the document" : record.constructor.name;
}

/**
 * For example, a value index on a and b reads "a+b", a unique one "one for each a+b", a list index
 * on c "c[]" and a text index on d "part of d".
 */
const indexTexts = new Map(
  Object.entries(indexes).map(([name, { value = [], list = [], text = [], unique = [] }]) => [
    name,
    [
      ...value.map((fields) => fields.join("+")),
      ...unique.map((fields) => `one for each ${fields.join("+")}`),
      ...list.map((field) => `${field}[]`),
      ...text.map((field) => `part of ${field}`),
    ].join(", "),
  ]),
);

/** What not even an administrator gets. */
function serverOnly(collection: StoredCollection): string {
  const choice = collection.readableFields("administrators");
  if (!choice) return "all";
  // Keeps the paths whose choice is falsy, which are the ones left out for administrators.
  return Object.keys(choice)
    .filter((path) => !choice[path])
    .join(" ");
}

test("what each collection is made of", async () => {
  const texts = collections.map((collection) => {
    const name = collection._name ?? "";
    const rows = [
      ["layers", layersOf(collection).join(" ")],
      ["record", recordOf(collection)],
      ["indexes", indexTexts.get(name) ?? ""],
      ["never sent", serverOnly(collection)],
    ];
    const lines = rows
      .filter(([, text]) => text !== "")
      .map(([title = "", text]) => `  ${title.padEnd(12)}${text}`);
    return [name, ...lines].join("\n");
  });
  // Sorting keeps the snapshot independent of the order in which the collections are listed.
  await expect(`${texts.sort().join("\n\n")}\n`).toMatchFileSnapshot("catalogue.txt");
});

/** Without hooks: their rules look for other records. */
const BARE = { noHooks: true };

test.each(Object.entries(samplesByCollection))(
  "%s are kept, changed and removed",
  (name, { document, modifier }) => {
    // A sample name may carry the suffix "-administrators"; without it, it names the collection to
    // be tested.
    const collection = getCollection(name.replace("-administrators", ""));
    const id = collection.insert({ ...document }, BARE);
    expect(collection.findOne(id)).toMatchObject({ _id: id });
    // Update and remove answer how many documents they touched, so 1 shows that the id was found.
    expect(collection.update(id, modifier, BARE)).toBe(1);
    expect(collection.remove(id, BARE)).toBe(1);
    expect(collection.findOne(id)).toBeUndefined();
  },
);

/*
 * Checks what a collection with attached schemas stores, changes, refuses and removes. Most tests
 * build two linked collections, write through the public methods and read the stored documents
 * back. Links refer to an image, a parent and children, so one pair covers required, optional and
 * inverse associations. The remaining cases attach several schemas to one collection, or leave an
 * association unattached.
 */
import { testStore } from "korvessa-platform/store/testing";
import { type AttachOptions, SchemaCollection } from "korvessa-schema/schema-collection";
import { Id, type Schema, schema } from "korvessa-platform/schema/schema";
import { hasMany, hasOne } from "korvessa-schema/utils/associations";
import { readOnly, virtual } from "korvessa-schema/utils/custom";
import { beforeEach, expect, test } from "vitest";

// `void` drops the result, since vitest would run a function returned from this hook as a cleanup.
beforeEach(() => void testStore());

const ID = "aaaaaaaaaaaaaaaaa";
const OTHER = "bbbbbbbbbbbbbbbbb";

/**
 * `image` is required, so every link needs an `imageId` or an embedded image. `children` names
 * `parent` as its inverse: a child written through its owner gets the owner's id as `parentId`.
 */
const linkSchema = schema({
  title: { type: String, max: 10 },
  color: { type: String, optional: true, defaultValue: "blue" },
  author: { type: String, optional: true, ...readOnly() },
  hint: { type: String, optional: true, ...virtual() },
  communityId: { ...Id, optional: true },
})
  .extend(hasOne("image"))
  .extend(hasOne("parent", { optional: true }))
  .extend(hasMany("children", { inverse: "parent", optional: true }));

const imageSchema = schema({ url: String, communityId: { ...Id, optional: true } });

function attached(name: string, described: Schema<object>, options?: AttachOptions): SchemaCollection {
  const collection = new SchemaCollection(name);
  collection.attachSchema(described, options);
  return collection;
}

function links() {
  const images = attached("images", imageSchema);
  // `parent` and `children` give the collection's own name, because the collection doesn't exist
  // yet when its options are built. Only `image` cascades.
  const collection = attached("links", linkSchema, {
    associations: { image: { collection: images, onRemove: "CASCADE" }, parent: "links", children: "links" },
  });
  return { images, links: collection };
}

test("what is written comes back clean and complete; what the schema refuses is not written", () => {
  const { links: collection } = links();
  // The title is trimmed, the virtual hint and the unknown field are dropped, and the read-only
  // author is kept because this is an insert. No image has this id: a bare reference is not looked
  // up.
  const document = { title: " Home ", hint: "x", unknown: 1, author: "Ada", imageId: ID };
  const id = collection.insert(document);
  const stored = { _id: id, title: "Home", color: "blue", author: "Ada", imageId: ID };
  expect(collection.findOne(id)).toEqual(stored);

  // On an update the read-only author is dropped as well, so only the title changes.
  collection.update(id, { $set: { title: "Start", author: "Bob", hint: "y", "image.url": "z" } });
  expect(collection.findOne(id)).toEqual({ ...stored, title: "Start" });

  expect(() => collection.update(id, { $set: { title: "much too long" } })).toThrow(
    /^This title is too long: .+ \("much too long…"\)/,
  );
  expect(() => collection.update(id, { $unset: { title: "" } })).toThrow("Title: Required");
  expect(() => collection.insert({ imageId: ID })).toThrow("Title: Required");
  expect(collection.find({}).count()).toBe(1);
  // Cleaning must work on a copy: the caller's document keeps its spaces and extra fields.
  expect(document).toEqual({ title: " Home ", hint: "x", unknown: 1, author: "Ada", imageId: ID });

  collection.update(id, { $set: { title: "much too long", extra: 1 } }, { filter: false, validate: false });
  expect(collection.findOne(id)).toMatchObject({ title: "much too long", extra: 1 });
});

test("an upsert inserts a whole document or changes only what it names", () => {
  const { links: collection } = links();
  const upsert = () =>
    collection.upsert(
      { title: "Home", color: "red" },
      { $set: { imageId: ID }, $setOnInsert: { author: "Ada" } },
    );
  // Nothing matches yet, so selector, `$set` and `$setOnInsert` together make the new document.
  // The second call finds it and answers without an `insertedId`.
  const { insertedId } = upsert();
  const stored = { _id: insertedId, title: "Home", color: "red", author: "Ada", imageId: ID };
  expect(collection.find({}).fetch()).toEqual([stored]);
  expect(upsert()).toEqual({ numberAffected: 1 });
  expect(collection.find({}).fetch()).toEqual([stored]);
  // No link has this title, so the upsert becomes an insert and must satisfy the whole schema,
  // including the image.
  expect(() => collection.upsert({ title: "Other" }, { $set: { color: "red" } })).toThrow(
    "Image id: Required",
  );
});

test("the schema is chosen by the document's kind, also for updates that do not carry it", () => {
  const widgets = new SchemaCollection("widgets");
  const kind = { widgetType: String, photoType: { type: String, optional: true } } as const;
  widgets.attachSchema(schema({ ...kind, text: String }), { selector: { widgetType: "Text" } });
  widgets.attachSchema(schema({ ...kind, url: { type: String, optional: true } }), {
    selector: { widgetType: "Photo" },
  });
  // A carousel matches this selector and the one before. The schema with more selector fields is
  // tried first, two against one, so the order of attaching doesn't matter.
  widgets.attachSchema(schema({ ...kind, speed: { type: Number, optional: true } }), {
    selector: { widgetType: "Photo", photoType: "Carousel" },
  });
  const text = widgets.insert({ widgetType: "Text", text: "a", url: "x" });
  const photo = widgets.insert({ widgetType: "Photo", url: "x", speed: 1 });
  const carousel = widgets.insert({ widgetType: "Photo", photoType: "Carousel", url: "x", speed: "1" });
  // The same modifier is cleaned once for each kind: the text keeps only `text`, the photo only
  // `url`, and the carousel only `speed`, converted from "2" to 2.
  expect(widgets.update({}, { $set: { text: "b", url: "y", speed: "2" } }, { multi: true })).toBe(3);
  expect(widgets.find({}).fetch()).toEqual([
    { _id: text, widgetType: "Text", text: "b" },
    { _id: photo, widgetType: "Photo", url: "y" },
    { _id: carousel, widgetType: "Photo", photoType: "Carousel", speed: 2 },
  ]);
  expect(() => widgets.insert({ widgetType: "Unknown" })).toThrow("Widget type: Not one of");
  expect(() => widgets.insert({ text: "a" })).toThrow("Widget type: Not one of");
  expect(widgets.findOne(widgets.insert({ any: 1 }, { bypassCollection2: true }))).toMatchObject({ any: 1 });
});

test("embedded records go to their own collection, which keeps them linked and ordered", () => {
  const { links: collection, images } = links();
  const id = collection.insert(
    {
      title: "Home",
      communityId: ID,
      image: { url: "/a.png" },
      children: [
        { title: "One", imageId: ID },
        { title: "Two", imageId: ID },
      ],
    },
    { assocScope: { communityId: ID } },
  );
  // The embedded records themselves are not stored in the owner, only their ids. The image takes
  // its community from `assocScope`.
  const home = collection.find(id).documents()[0];
  expect(home).not.toHaveProperty("image");
  expect(home).not.toHaveProperty("children");
  expect(images.findOne({})).toEqual({ _id: home?.["imageId"], url: "/a.png", communityId: ID });
  const children = collection.find({ parentId: id }).documents();
  expect(children.map(({ title }) => title)).toEqual(["One", "Two"]);
  expect(home?.["childrenIds"]).toEqual(children.map(({ _id }) => _id));

  // The image carries an id that exists, so it is updated in place. `null` for the children
  // carries no records and leaves `childrenIds` as it was.
  collection.update(id, { $set: { image: { _id: home?.["imageId"], url: "/b.png" }, children: null } });
  expect(images.find({}).fetch()).toMatchObject([{ _id: home?.["imageId"], url: "/b.png" }]);
  expect(collection.findOne(id)).toEqual(home);

  // The image goes with its owner, but both children stay, as their association doesn't cascade.
  collection.remove(id);
  expect(images.find({}).count()).toBe(0);
  expect(collection.find({}).count()).toBe(2);
});

test("a write changes and removes no records of another community, and leaves nothing behind when refused", () => {
  const { links: collection, images } = links();
  const foreign = images.insert({ url: "/secret.png", communityId: OTHER });
  const mine = { title: "Home", communityId: ID };
  // The owner is stored before its image is refused, so the count of zero shows that the whole
  // write is rolled back.
  expect(() => collection.insert({ ...mine, image: { _id: foreign, url: "/mine.png" } })).toThrow(
    "not-allowed",
  );
  expect(collection.find({}).count()).toBe(0);
  // Referring to a foreign image by id is accepted, but the cascade passes over it when the link
  // is removed.
  collection.remove(collection.insert({ ...mine, imageId: foreign }));
  expect(images.findOne(foreign)).toMatchObject({ url: "/secret.png" });

  // Without an attached collection, the new image can't be given an id, so the insert fails before
  // anything is stored.
  const lost = attached("lost", linkSchema);
  expect(() => lost.insert({ ...mine, image: { url: "/a.png" } })).toThrow(
    "A Collection for the 'image' association must be attached",
  );
  expect(lost.find({}).count()).toBe(0);
});

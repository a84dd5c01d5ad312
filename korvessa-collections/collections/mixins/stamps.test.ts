/*
 * Stacks the mixins that fill in fields by themselves on one collection, and checks what is stored
 * after inserts, updates, upserts and removals. The clock stands at `NOW` until a test moves it to
 * `LATER`, so a date tells which write set it. `Booths` also keeps the context of its latest
 * update, which shows what the hooks were told beyond the stored document. Each test starts with a
 * new store and the clock set back.
 */
import type { WriteOptions } from "korvessa-platform/collection/collection";
import type { Modifier } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { TimestampBundles } from "korvessa-collections/collections/meta/timestamp-bundles";
import { bundleTimestampable } from "korvessa-collections/collections/mixins/bundle-timestampable";
import { environmentable } from "korvessa-collections/collections/mixins/environmentable";
import { hasPicture } from "korvessa-collections/collections/mixins/has-picture";
import hooks, { type WriteContext, type AfterUpdate } from "korvessa-collections/collections/mixins/hooks";
import { normalizable } from "korvessa-collections/collections/mixins/normalizable";
import orderable from "korvessa-collections/collections/mixins/orderable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { mix } from "korvessa-collections/helpers/mix";
import { Id, schema } from "korvessa-platform/schema/schema";
import { environment } from "korvessa-schema/types/environment";
import orderableSchema from "korvessa-schema/types/orderable";
import sampleData from "korvessa-schema/types/sample-data";
import { TimestampBundleSchema } from "korvessa-schema/models/meta/timestamp-bundle";
import timestamps from "korvessa-schema/types/timestamps";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const COMMUNITY = "aaaaaaaaaaaaaaaaa";
const text = { type: String, optional: true } as const;
const boothSchema = schema({
  name: text,
  normalizedName: text,
  picture: text,
  hall: text,
  communityId: { ...Id, optional: true },
})
  .extend(timestamps)
  .extend(environment)
  .extend(sampleData)
  .extend(orderableSchema);

let context: WriteContext = {};

/**
 * `trackable` is used twice on purpose: the previous values of both fields have to end up together
 * in one `prevValues`.
 */
class Booths extends mix(
  stored({ name: "booths", schema: boothSchema }),
  hooks,
  timestampable,
  environmentable,
  normalizable(),
  hasPicture,
  sampleable,
  trackable(["name"]),
  trackable(["hall"]),
  virtualAttributes({ attributes: ["_guests"] }),
  orderable({ scopeTo: ["hall"] }),
  bundleTimestampable(["INITIAL_DATA"]),
) {
  /**
   * Holds on to the context object for the tests, then passes the call on, without which the
   * mixins beneath would miss the update.
   */
  override afterUpdate(...[selector, modifier, options, result, given]: AfterUpdate): void {
    context = given;
    super.afterUpdate(selector, modifier, options, result, given);
  }
}

const booths = new Booths();
// A schema knows the real dates when it is first used before the clock is set.
for (const { compiled } of [boothSchema, TimestampBundleSchema]) expect(compiled).toBeDefined();

const NOW = new Date("2031-05-01T10:00:00Z");
const LATER = new Date("2031-05-01T11:00:00Z");

beforeEach(() => {
  // Only `Date` is replaced; timers go on as usual. The clock is set before the store is made.
  vi.useFakeTimers({ now: NOW, toFake: ["Date"] });
  testStore();
});
afterEach(() => void vi.useRealTimers());

const insert = (document: object, options?: WriteOptions): string => booths.insert({ ...document }, options);
const at = (time: Date) => vi.setSystemTime(time);

test("a new document is stamped, and what is not stored goes to the hooks", () => {
  // The given date of 1970 must give way to `NOW`, `photo` is stored as `picture`, and `_guests`
  // is not stored. `toEqual` would fail on a leftover `photo` or `_guests`.
  const id = insert({ name: "Ada & Co", photo: "/a.png", _guests: 3, createdAt: new Date(0) });
  const document = { _id: id, name: "Ada & Co", normalizedName: "ada & co", picture: "/a.png", position: 0 };
  expect(booths.findOne(id)).toEqual({ ...document, createdAt: NOW, updatedAt: NOW });
  const createdAt = new Date(0);
  // With `skipTimestamps` the given date stays.
  expect(booths.findOne(insert({ createdAt }, { skipTimestamps: true }))).toMatchObject({ createdAt });
  const bare = insert({ name: "B" }, { noHooks: true });
  // Without hooks just the name is stored: no normalized name, no dates and no position.
  expect(booths.findOne(bare)).toEqual({ _id: bare, name: "B" });
});

// Each row gives a change to the same sample booth and the fields expected after it. The row that
// sets `isSample` itself keeps it true, while setting only `_guests` still counts as an edit.
test.each<[string, Modifier, object]>([
  ["another name", { $set: { name: "Bob" } }, { name: "Bob", normalizedName: "bob" }],
  ["no name any more", { $unset: { name: "" } }, { name: undefined, normalizedName: undefined }],
  ["a photo", { $set: { photo: "/b.png" } }, { picture: "/b.png" }],
  ["an edit of a sample", { $set: { name: "Ada" } }, { isSample: false }],
  ["a sample again", { $set: { isSample: true } }, { isSample: true }],
  ["something that is not stored", { $set: { _guests: 4 } }, { isSample: false }],
])("an update with %s keeps the rest in step", (_kind, modifier, changed) => {
  const id = insert({ name: "Ada", isSample: true, hall: "1" });
  at(LATER);
  booths.update(id, modifier);
  // `toMatchObject` wants a key to exist even where undefined is expected. These defaults supply
  // it when a field has been removed, and stored values replace them otherwise.
  const absent = { name: undefined, normalizedName: undefined };
  expect({ ...absent, ...booths.findOne(id) }).toMatchObject({
    createdAt: NOW,
    updatedAt: LATER,
    ...changed,
  });
  // Both tracked fields are there with their old values, although no row changes `hall`.
  expect(context.prevValues).toEqual({ [id]: { name: "Ada", hall: "1" } });
  // Gives 4 in the last row and undefined in the others.
  expect(context["_guests"]).toBe(modifier.$set?.["_guests"]);
});

test("an upsert notes when the document was created, whichever way it goes", () => {
  const upsert = () => booths.upsert({ hall: "1" }, { $set: { name: "Ada" } });
  const { insertedId } = upsert();
  at(LATER);
  // The first upsert inserts at ten o'clock. The second finds that booth by its hall and updates
  // it at eleven, so `createdAt` must stay at ten.
  upsert();
  expect(booths.findOne(insertedId)).toMatchObject({ createdAt: NOW, updatedAt: LATER });
});

test("places are counted without gaps in each hall", () => {
  const [a, b, c] = [insert({ hall: "1" }), insert({ hall: "1" }), insert({ hall: "1" })];
  const order = (hall: string) =>
    booths.find({ hall }, { sort: { position: 1 } }).map(({ _id, position }) => [_id, position]);
  // The three booths hold 0, 1 and 2. A new one at 0 moves them to 1, 2 and 3.
  const first = insert({ hall: "1", position: 0 });
  expect(order("1")).toEqual([
    [first, 0],
    [a, 1],
    [b, 2],
    [c, 3],
  ]);
  // Moving `c` from 3 to 1 gives first, c, a, b. Removing `a` from place 2 then brings `b` from 3
  // down to 2.
  booths.update(c, { $set: { position: 1 } });
  booths.remove(a);
  expect(order("1")).toEqual([
    [first, 0],
    [c, 1],
    [b, 2],
  ]);
  // Changing the hall closes the gap in the old one, where `c` goes from 1 to 0 and `b` from 2 to
  // 1, and gives the booth place 0 in the new one.
  booths.update(first, { $set: { hall: "2" } });
  expect([order("1"), order("2")]).toEqual([
    [
      [c, 0],
      [b, 1],
    ],
    [[first, 0]],
  ]);
});

test("copies of a community's data hear by its bundle's version that it has changed", () => {
  const key = { bundle: "INITIAL_DATA", communityId: COMMUNITY } as const;
  // Before any write the version is 0 and the date is that of the clock.
  expect([TimestampBundles.getVersionFor(key), TimestampBundles.getLastUpdateFor(key)]).toEqual([0, NOW]);
  const version = () => TimestampBundles.getVersionFor(key);
  // Compares versions for being different, not for a certain step.
  const isNoted = (write: () => unknown): boolean => {
    const before = version();
    write();
    return version() !== before;
  };
  // The clock moves before the insert, so that its date differs from the one read above.
  at(LATER);
  const id = insert({ name: "Ada", communityId: COMMUNITY });
  expect(TimestampBundles.getLastUpdateFor(key)).toEqual(LATER);
  expect(isNoted(() => booths.update(id, { $set: { name: "Bob" } }))).toBe(true);
  // A booth without a community must leave this community's version alone.
  expect(isNoted(() => insert({ name: "of no community" }))).toBe(false);
  // Update and removal name just the id, yet the community's bundle has to hear of both.
  expect(isNoted(() => booths.remove(id))).toBe(true);
});

/*
 * Checks how a persistable collection divides its documents between the page and the phone's
 * mirror, and how it takes in documents that arrive. Reactive runs are recorded in `seen`, so the
 * tests show what a screen would have been given and in what order. `flush` makes pending runs
 * happen at a known moment, and fake timers do the same for the delay of a burst.
 */
import { Cache } from "korvessa-platform/cache/cache";
import type { NewDocument } from "korvessa-platform/collection/collection";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { toJson } from "korvessa-platform/ejson";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import hooks, { type BeforeInsert } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import { mix } from "korvessa-collections/helpers/mix";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { schema } from "korvessa-platform/schema/schema";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { documentsOfPage } from "korvessa-utilities/lib/offline/database/mirrors";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const noteSchema = schema({ text: String, at: { type: Date, optional: true } });

class Note extends collectedRecordOf(noteSchema) {}

class Notes extends mix(stored({ name: "notes", schema: noteSchema, record: Note }), hooks, persistable) {
  /**
   * The added exclamation mark tells how often the hook has run: once gives "offline!", twice
   * would give "offline!!".
   */
  override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
    return super.beforeInsert({ ...document, text: `${String(document["text"])}!` }, options, context);
  }
}

beforeEach(() => {
  // Just these are faked, so `advanceTimersByTime` can pass the second that a burst waits.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  // Gives the page's documents a new cache for each test; the mirror's documents live in another
  // one.
  keepDocumentsIn(new Cache());
  globalThis.ENABLED_FEATURES = [COMMUNITY_FEATURES.OFFLINE.value];
  setOnline(true);
});
afterEach(() => void vi.useRealTimers());

/**
 * Sorted by text, so that the expected lists do not depend on the order of arrival.
 */
const textsOf = (notes: Notes) => notes.find({}, { sort: { text: 1 } }).map(({ text }) => text);

test("without a connection a phone works on with its own documents, and a search shares them", () => {
  const notes = new Notes();
  const search = builder(Notes, "notes-search", notes);
  const seen: string[][] = [];
  const following = autorun(() => void seen.push(textsOf(notes)));
  // Goes to the page's documents, while `setInCache` on the next line fills the mirror even though
  // there is a connection.
  notes.insert({ text: "online" });
  notes.setInCache("a", { text: "kept" });

  setOnline(false);
  flush();
  const id = search.insert({ text: "offline" });
  flush();
  // "online!" is missing, because the connection was gone before the first flush and the mirror
  // was read from then on.
  expect(seen).toEqual([[], ["kept"], ["kept", "offline!"]]);
  expect(notes.findOne(id)).toMatchObject({ text: "offline!", collectionName: "notes" });
  // An update does not pass through `beforeInsert`, so the text stays without the mark.
  notes.update(id, { $set: { text: "changed" } });
  notes.removeFromCache("a");
  expect([textsOf(notes), textsOf(search)]).toEqual([["changed"], ["changed"]]);

  setOnline(true);
  flush();
  // Back online the mirror is emptied and the page's own documents show again, without what was
  // written offline.
  expect(seen.at(-1)).toEqual(["online!"]);
  following.stop();
});

test("the device keeps all that the page has of a document, also when a search has found less of it", () => {
  const notes = new Notes();
  const search = builder(Notes, "notes-search", notes);
  notes.set("a", { text: "a", author: { name: "Ada", isKnown: true } });
  // This copy of "a" lacks `isKnown`, and it comes later; the fuller one must survive all the
  // same.
  search.set("a", { text: "a", author: { name: "Ada" } });
  search.set("b", { text: "b" });
  expect(documentsOfPage().get("notes")).toEqual([
    { _id: "a", text: "a", author: { name: "Ada", isKnown: true } },
    { _id: "b", text: "b" },
  ]);
});

test("documents that arrive in a burst are all seen, the first at once and the others a second later", () => {
  const notes = new Notes();
  const seen: string[][] = [];
  const following = autorun(() => void seen.push(textsOf(notes)));
  notes.resolveFieldsAndSet("a", { text: "a", at: new Date(5) });
  flush();
  for (const text of ["b", "c"]) notes.resolveFieldsAndSet(text, { text });
  // The third argument names fields to drop: `at` was set above and is gone from "a" at the end.
  notes.resolveFieldsAndSet("a", { _id: "a", text: "d" }, ["at"]);
  // The date goes in as its JSON form and is expected back as a `Date`.
  notes.set("e", Object(toJson({ text: "e", at: new Date(5) })));
  flush();
  // The burst is held back: after the flush the list still shows only the first document.
  expect(seen).toEqual([[], ["a"]]);
  vi.advanceTimersByTime(1000);
  flush();
  expect(seen.at(-1)).toEqual(["b", "c", "d", "e"]);
  expect(notes.findOne("a")).toEqual({ _id: "a", text: "d", collectionName: "notes" });
  expect(notes.findOne("e")?.at).toEqual(new Date(5));
  following.stop();
});

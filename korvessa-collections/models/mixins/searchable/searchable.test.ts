/*
 * Exercises the search mixins on a small collection of rooms, from raw text to the stored
 * `_searchCache`. A room turns its name and hint into entries, the collection has them stored on
 * insert and update, and the tests then change the list through the record and look the room up
 * again to read it. The first test is one chain in which each step starts from the list that the
 * step before it left, so the order of its calls matters.
 */
import { testStore } from "korvessa-platform/store/testing";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { Meetings } from "korvessa-collections/collections/meetings/meetings";
import hooks from "korvessa-collections/collections/mixins/hooks";
import searchableCollection from "korvessa-collections/collections/mixins/searchable";
import { mix } from "korvessa-collections/helpers/mix";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { schema } from "korvessa-platform/schema/schema";
import searchCache from "korvessa-schema/types/search-cache";
import { beforeEach, expect, test } from "vitest";

// The `void` drops what testStore returns, because Vitest takes a function returned from here for
// a teardown step.
beforeEach(() => void testStore());

const roomSchema = schema({ name: String, hint: { type: String, optional: true } }).extend(searchCache);

class Room extends mix(collectedRecordOf(roomSchema), createsSearchEntries(), searchable()) {
  override buildSearchEntryValue() {
    // A blank hint and the null both come out of toSearchCacheEntry as no entry at all.
    return [{ value: this.name }, { value: this.hint, tags: ["hint"] }, null];
  }

  override buildSearchCache() {
    return [this.toSearchCacheEntry(), null];
  }
}

const rooms = new (mix(
  stored({ name: "rooms", schema: roomSchema, record: Room }),
  hooks,
  searchableCollection(),
))();

const find = (id: string): Room => {
  const room = rooms.findOne(id);
  if (!room) throw new Error("The room is gone");
  return room;
};
const OTHER = { _id: "aaaaaaaaaaaaaaaaa", ref: "people", value: "ada" };

test("a record is found by what it says of itself, and by what others have added", () => {
  const _id = rooms.insert({ name: "<b>Blue</b> Room", hint: "  " });
  const own = { _id, ref: "rooms", value: "blue room" };
  expect(find(_id)._searchCache).toEqual([own]);

  find(_id).addSearchCacheEntry(OTHER);
  find(_id).addSearchCacheEntry({ ...OTHER, tags: ["speaker"] });
  // Same record and no tags, so this takes the place of "ada" at index 1, while the entry tagged
  // "speaker" stays.
  find(_id).addSearchCacheEntry({ ...OTHER, value: "ada l." });
  const others = [
    { ...OTHER, value: "ada l." },
    { ...OTHER, tags: ["speaker"] },
  ];
  expect(find(_id)._searchCache).toEqual([own, ...others]);

  rooms.update(_id, { $set: { name: "Red", hint: "left" } });
  const renamed = [
    { ...own, value: "red" },
    { ...own, value: "left", tags: ["hint"] },
  ];
  // The room's old entries are taken out before the new ones are appended. Merged in place, "red"
  // would have stayed at index 0.
  expect(find(_id)._searchCache).toEqual([...others, ...renamed]);

  // Removal goes by id alone, so the untagged OTHER takes the tagged entry with it.
  find(_id).removeSearchCacheEntry([[OTHER], null]);
  expect(find(_id)._searchCache).toEqual(renamed);
  find(_id).updateSearchCache({ clearAll: true });
  expect(find(_id)._searchCache).toEqual(renamed);
  find(_id).cleanSearchCacheEntries();
  expect(find(_id)._searchCache).toEqual([]);
});

test("a room that everybody reads does not name the private meetings in it", () => {
  const _id = rooms.insert({ name: "Blue" });
  const entryOf = (isPrivate: boolean) => {
    const meeting = { _id: isPrivate ? "bbbbbbbbbbbbbbbbb" : "ccccccccccccccccc", isPrivate };
    Meetings.table.insert(meeting);
    return { _id: meeting._id, ref: "meetings", value: isPrivate ? "merger" : "keynote" };
  };
  // The meetings must be in their table by now: isPrivate is looked up there when the entries are
  // written.
  find(_id).updateSearchCacheWith([entryOf(true), entryOf(false)]);
  expect(find(_id)._searchCache?.map(({ value }) => value)).toEqual(["blue", "keynote"]);
});

/*
 * Checks that records of three collections keep just the fields that their own community has
 * added. An Integer attribute is made for one of two communities, the same values are inserted in
 * both, and the stored documents are read straight from the table, which shows what was converted
 * and what was dropped. A second test covers the errors for a missing community or collection
 * name.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { getDynamicAttributesSchema } from "korvessa-collections/collections/mixins/has-custom-schema/helpers";
import { samplesByCollection } from "korvessa-schema/models/samples/all";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { beforeEach, expect, test, vi } from "vitest";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

beforeEach(() => {
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
});

test.each([MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES])(
  "%s hold what their community has added, and nothing else",
  (collectionName) => {
    const records = getCollection(collectionName);
    const [here, elsewhere] = [randomId(), randomId()];
    getCollection(PROFILES_ATTRIBUTES).insert({
      collectionName,
      communityId: here,
      name: "level",
      type: "Integer",
    });
    const insert = (communityId: string) => {
      const sample = { ...samplesByCollection[collectionName]?.document, _id: randomId(), communityId };
      return records.insert({ ...sample, level: "3", other: 1 }, { noHooks: true });
    };
    const [own, foreign] = [insert(here), insert(elsewhere)];
    const read = (id: string) => {
      const [document] = records.table.find({ selector: { _id: id } });
      return [document?.["level"], document?.["other"]];
    };
    // The text "3" becomes the number 3 where `level` is an Integer attribute. In the other
    // community `level` is dropped, just as `other` is in both.
    expect([read(own), read(foreign)]).toEqual([
      [3, undefined],
      [undefined, undefined],
    ]);
    records.update({ _id: own }, { $set: { level: 4 } }, { noHooks: true });
    expect(read(own)).toEqual([4, undefined]);
  },
);

test("a schema is asked for with its community", () => {
  const ask = (given: object) => () =>
    getDynamicAttributesSchema({ collectionName: "", communityId: undefined, ...given });
  // With both missing, the community is the one complained of, as it is checked first.
  expect(ask({})).toThrow("communityId is required");
  expect(ask({ communityId: randomId() })).toThrow("collectionName is required");
});

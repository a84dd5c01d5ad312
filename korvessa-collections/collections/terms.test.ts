/*
 * Checks which text a wording needs, with and without a community, and that a search looks at keys
 * and texts alike.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { TermsCollectionSearch } from "korvessa-collections/collections/terms";
import { expect, test } from "vitest";

test("a community words a message in its own way, and administrators find it by either text", () => {
  testStore();
  const terms = getCollection("terms");
  const communityId = randomId();
  const key = "agenda.title";
  terms.insert({ key, term: "Agenda" });
  terms.insert({ key, customTerm: "Timetable", communityId });
  // Which text is required depends on the community: term without one, customTerm with one.
  expect(() => terms.insert({ key, customTerm: "Timetable" })).toThrow("Term: Required");
  expect(() => terms.insert({ key, term: "Agenda", communityId })).toThrow("Custom term: Required");
  const find = (value: string) =>
    terms.findBy("search", { communityId, searchBy: [{ field: "searchAll", value }] }).count();
  // "timeta" is found in the custom text alone, "AGENDA.T" in the key of both records whatever the
  // case, and "menu" nowhere.
  expect([find("timeta"), find("AGENDA.T"), find("menu")]).toEqual([1, 2, 0]);
  expect(TermsCollectionSearch).toBe(false);
});

/*
 * Checks `countIdOf` against a fixed digest, then after a trip through `stringify` and `parse`,
 * and last against lists whose terms differ.
 */
import { parse, stringify } from "korvessa-platform/ejson";
import { expect, test } from "vitest";
import { countIdOf } from "./count-id";

const terms = { type: "public", createdAt: new Date(5), searchBy: [{ field: "name", value: "Zoë" }] };
const sent = { ...terms, collectionName: "meetings" };

test("the id is the digest of what is counted, also after the way to the server", () => {
  // printf '%s' '{"type":"public","createdAt":{"$date":5},"searchBy":[{"field":"name","value":"Zoë"}],"collectionName":"meetings"}' | md5sum
  expect(countIdOf(sent)).toBe("b07a52f1ce8d22ab727e962a6c2b37f7");
  // Neither the added community id nor the undefined limit may change the digest.
  const received = parse(stringify({ communityId: "a", ...sent, limit: undefined }));
  expect(countIdOf(Object(received))).toBe(countIdOf(sent));
});

test.each([
  [{ ...sent, sortBy: [{ field: "name" }], siteId: "a", accountId: "b", communityId: "c" }, true],
  [{ ...sent, collectionName: "people" }, false],
  [{ ...sent, type: "private" }, false],
  [{ ...sent, reactiveCounts: true }, false],
])("%# other lists have other ids", (other, isSame) => {
  // Sorting and the three owner ids leave the id alone; another collection, type or extra term
  // changes it.
  expect(countIdOf(other) === countIdOf(sent)).toBe(isSame);
});

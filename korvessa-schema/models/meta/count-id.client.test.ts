/*
 * Holds the digest to the same literal as `count-id.test.ts`, so the two cannot drift apart
 * unnoticed.
 */
import { expect, test } from "vitest";
import { countIdOf } from "./count-id";

test("the browser finds a count under the id that the server gives it", () => {
  const searchBy = [{ field: "name", value: "Zoë" }];
  const terms = { type: "public", createdAt: new Date(5), searchBy, collectionName: "meetings" };
  expect(countIdOf(terms)).toBe("b07a52f1ce8d22ab727e962a6c2b37f7");
});

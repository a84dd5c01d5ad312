/*
 * Pins down when a scope replaces the current one: a single differing or missing key suffices, and
 * a whole one from the device wins even when equal.
 */
import { shouldUpdate } from "imports/startup/client/initial-data/should-update";
import { expect, test } from "vitest";

const scope = { accountId: "a", communityId: "c", siteId: "s" };

test.each([
  ["an equal one", scope, false],
  ["an equal one from the device", { ...scope, fromLocal: true }, true],
  ["one that lacks the site", { accountId: "a", communityId: "c" }, true],
])("%s takes the place of the current scope: %s", (_, next, expected) => {
  expect(shouldUpdate(scope, next)).toBe(expected);
});

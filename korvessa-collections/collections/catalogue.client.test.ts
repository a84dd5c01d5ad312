/*
 * Reads each registered collection in browser mode, first online and then offline, and expects the
 * same documents both times.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { expect, test } from "vitest";

test("every collection can be read in the browser, with and without a connection", () => {
  keepDocumentsIn(new Cache());
  globalThis.ENABLED_FEATURES = [COMMUNITY_FEATURES.OFFLINE.value];
  const read = () => allCollections().map((collection) => collection.find({}).fetch());
  setOnline(true);
  const found = read();
  // Guards against an almost empty catalogue, with which the comparison below would pass without
  // showing anything.
  expect(found.length).toBeGreaterThan(60);
  setOnline(false);
  expect(read()).toEqual(found);
});

import { getOfflineInfo } from "korvessa-ui/containers/widgets/about-app/offline-info";
import { expect, test } from "vitest";

const storeOf = (entries: Readonly<Record<string, unknown>>, size = 0) => ({
  getItem: (key: string) => Promise.resolve(entries[key]),
  setItem: () => Promise.resolve(),
  removeItem: () => Promise.resolve(),
  keys: () => Promise.resolve(Object.keys(entries)),
  length: () => Promise.resolve(size),
});

test("what the device keeps is told for the collections that are there, whatever else was noted", async () => {
  expect(await getOfflineInfo()).toBeUndefined();
  globalThis.collectionStores = { pages: storeOf({}, 12) };
  globalThis.configStore = storeOf({
    owner: "ada",
    "pages-lastSynced": "2025-05-01T10:00:00",
    "gone-lastSynced": "2025-05-01T10:00:00",
  });
  // `owner` lacks the suffix and `gone` has a time but no store, so only `pages` is told, with its
  // size of 12.
  expect(await getOfflineInfo()).toBe("12 pages (2025-05-01 10:00:00)");
});

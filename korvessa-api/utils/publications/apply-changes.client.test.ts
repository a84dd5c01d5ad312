/*
 * Hands single changes to `applyChange` and watches through a live query what a screen would show.
 * The steps build on each other: one image is added, changed, kept through a new connection and
 * removed.
 */
import { expect, test, vi } from "vitest";
import { ImagesCollection } from "korvessa-collections/collections/images";
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { stringify } from "korvessa-platform/ejson";
import { autorun } from "korvessa-platform/reactivity/computation";
import { applyChange } from "korvessa-utilities/lib/fast-methods/client";
import { setOnline } from "korvessa-utilities/lib/offline/offline";

const cache = new Cache();
keepDocumentsIn(cache);
setOnline(true);

const names = { n: "images", c: "images" };
const _id = "image";

test("changes reach the browser's screens, and documents outlive a new connection", async () => {
  const shown: unknown[] = [];
  autorun(() => void shown.push(ImagesCollection.find({}).documents()));
  // Waits, since the query may run again only some time after a change; just its latest answer
  // counts.
  const isShown = (documents: unknown[]) => vi.waitFor(() => expect(shown.at(-1)).toEqual(documents));

  applyChange({ ...names, e: "i", doc: stringify({ _id, altText: "a", caption: "c" }) });
  await isShown([{ _id, altText: "a", caption: "c", __noReset: true }]);
  // `caption` disappears because `cleared` names it.
  applyChange({ ...names, e: "u", doc: stringify({ _id, altText: "b" }), cleared: ["caption"] });
  await isShown([{ _id, altText: "b", __noReset: true }]);

  // A round that begins and ends without bringing a document; the image must still be there.
  const replica = cache.replica("images");
  replica.begin(0, true);
  replica.end();
  expect(ImagesCollection.find({}).count()).toBe(1);

  applyChange({ ...names, e: "r", docId: _id });
  await isShown([]);
  // No collection has this name, and the change must pass without an error.
  applyChange({ e: "u", n: "unknown", c: "unknown", doc: "{}" });
});

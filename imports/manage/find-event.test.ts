/*
 * Checks that findEvent knows an event by slug, id, domain or address, and that its error lists
 * the events there are.
 */
import { expect, test, vi } from "vitest";
import { findEvent } from "imports/manage/find-event";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";

vi.hoisted(() => {
  // Set before the modules load. With this host, "fair.events.example" is the address of the slug
  // "fair".
  globalThis.korvessaSettings = { public: { isApp: true, appHost: "http://events.example:3000" } };
});
keepDocumentsIn(new Cache());

CommunitiesCollection.table.insert({ _id: "fairId", slug: "fair" });
CommunitiesCollection.table.insert({ _id: "tidesId", slug: "tides", domain: "www.tides.example" });

// Capitals, port and path do not matter in an address, and tides is found below the server's host
// although it has its own domain.
test.each([
  ["fair", "fairId"],
  ["fairId", "fairId"],
  ["fair.events.example", "fairId"],
  ["http://Fair.events.example:3000/agenda", "fairId"],
  ["tides.events.example", "tidesId"],
  ["www.tides.example", "tidesId"],
  ["https://www.tides.example/", "tidesId"],
])("%s names an event", (named, _id) => {
  expect(findEvent(named)._id).toBe(_id);
});

test.each(["fair.other.example", "fair.old", "other.events.example", ""])("%j names none", (named) => {
  expect(() => findEvent(named)).toThrow("There are:\n  fair");
});

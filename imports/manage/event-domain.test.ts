/*
 * Checks which host names readFreeDomain accepts for an event and with what reason it refuses
 * others, against one stored event that has a domain.
 */
import { expect, test, vi } from "vitest";
import { readFreeDomain } from "imports/manage/event-domain";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";

vi.hoisted(() => {
  // Hoisted above the imports, so that the settings are there when the imported modules load.
  globalThis.korvessaSettings = { public: { isApp: true, appHost: "http://events.example:3000" } };
});
keepDocumentsIn(new Cache());

const fair = { _id: "fair", slug: "fair", domain: "www.fair.example" };
CommunitiesCollection.table.insert(fair);

test.each([
  ["https://WWW.Tides.example/", undefined, "www.tides.example"],
  ["www.fair.example", fair, "www.fair.example"],
  ["fair.events.example", fair, "fair.events.example"],
])("%s is the domain under which browsers look for the event", (given, event, domain) => {
  expect(readFreeDomain(given, event)).toBe(domain);
});

// No event is passed here, so fair's domain counts as taken, whereas above fair itself may keep
// it.
test.each([
  ["WWW.Fair.example", "belongs to another event"],
  ["other.events.example", "--slug"],
  ["two words", "no host name"],
])("%s is refused", (given, reason) => {
  expect(() => readFreeDomain(given)).toThrow(reason);
});

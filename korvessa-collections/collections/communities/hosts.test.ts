/*
 * Checks how a host name leads to a community and to one of its sites. The settings are put in
 * place before the modules load, then a cache takes the documents, and the tables are filled
 * directly for both tests to read.
 */
import { expect, test, vi } from "vitest";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { Sites } from "korvessa-collections/collections/sites/sites";
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";

// vi.hoisted runs before the imports, so modules that read the settings while loading find them.
vi.hoisted(() => {
  const hosts = { appHost: "http://events.example:3000", adminHost: "admin.events.example" };
  globalThis.korvessaSettings = { public: { isApp: true, ...hosts } };
});
keepDocumentsIn(new Cache());

for (const community of [
  { _id: "fair", slug: "fair" },
  { _id: "own", slug: "own", domain: "www.own.example" },
  { _id: "alike", slug: "alike", domain: "our-events.example" },
  { _id: "closed", slug: "closed", disabledAt: new Date(5) },
])
  CommunitiesCollection.table.insert(community);
for (const type of ["WEBSITE", "EVENT_APP"])
  Sites.table.insert({ _id: `fair ${type}`, communityId: "fair", type });

// "our-events.example" ends with the letters of the app host without being a subdomain of it, so
// it has to be found as a domain. The closed community is not found even by its own slug.
test.each([
  ["//fair.events.example:3000", "fair", "fair EVENT_APP"],
  ["//fair-website.events.example", "fair", "fair WEBSITE"],
  ["https://www.own.example/page", "own", undefined],
  ["//our-events.example", "alike", undefined],
  ["//closed.events.example", undefined, undefined],
  ["//other.example", undefined, undefined],
])("%s leads to the community %s", (host, communityId, siteId) => {
  expect(CommunitiesCollection.findOneByHost(host)?._id).toBe(communityId);
  expect(Sites.findOneByHost(host, communityId ?? "")?._id).toBe(siteId);
});

test("administrators come through a host of their own", () => {
  expect(CommunitiesCollection.findOneByAdminHost("//fair.admin.events.example")?._id).toBe("fair");
});

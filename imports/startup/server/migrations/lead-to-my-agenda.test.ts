/*
 * Builds an event with meetings, an agenda page and its route, and two "Account" groups of links,
 * of which one has the usual names and the other one more. The migration runs twice over both, and
 * the names in each group are then read by position.
 */
import "korvessa-collections/collections";
import { leadToMyAgenda } from "imports/startup/server/migrations/lead-to-my-agenda";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("members find their agenda under their name, unless an organiser has changed what stands there", async () => {
  const store = testStore();
  const [communityId, pageId, pageRouteId] = [randomId(), randomId(), randomId()];
  getCollection("communities").table.insert({ _id: communityId, features: ["MEETINGS"] });
  getCollection("pages").table.insert({ _id: pageId, communityId, systemPageType: "MY_AGENDA" });
  getCollection("pageRoutes").table.insert({ _id: pageRouteId, communityId, pageId });
  const links = getCollection("navLinks");
  // The links get positions from 0 in the order of `names`, since the migration compares the
  // sorted names with its own list. The returned id is the `parentId` by which a group's links are
  // found again.
  const addGroup = (names: readonly string[]): string => {
    const [_id, widgetConfigId] = [randomId(), randomId()];
    links.table.insert({ _id, communityId, widgetConfigId, name: "Account", isParent: true });
    for (const [position, name] of names.entries())
      links.table.insert({ _id: randomId(), communityId, widgetConfigId, parentId: _id, name, position });
    return _id;
  };
  const usual = ["My Profile", "My QR Code", "Notification Settings", "My Organization", "Sign Out"];
  // "Help" in front makes six names where the migration looks for exactly five, so this group
  // counts as changed.
  const [untouched, changed] = [addGroup(usual), addGroup(["Help", ...usual])];
  await leadToMyAgenda.run(store);
  // By now the first group has six names too, so the second run must not add another link.
  await leadToMyAgenda.run(store);
  const namesIn = (parentId: string) =>
    links.find({ parentId }, { sort: { position: 1 } }).map(({ name }) => name);
  expect(namesIn(untouched)).toEqual(["My Profile", "My Agenda", ...usual.slice(1)]);
  expect(namesIn(changed)).toEqual(["Help", ...usual]);
  expect(links.findOne({ name: "My Agenda" })?.route).toMatchObject({ pageRouteId });
});

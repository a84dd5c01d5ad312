/*
 * Follows two filters through one event as a list, a campaign and the game take them up and let
 * them go. After each step the test asks the collection who uses what. testStore is called before
 * any collection is asked for, and the bare import of the collections is there for its side
 * effects alone.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { expect, test } from "vitest";

test("a list, a campaign and the game each use one saved filter, which stays when they go on without it", () => {
  testStore();
  const filters = getCollection("filters");
  const [communityId, widgetConfigId, campaignId] = [randomId(), randomId(), randomId()];
  const form = { name: "Speakers", target: "people" as const, searchBy: [] };
  const usedByList = () => filters.findByWidgetConfigId(widgetConfigId).map(({ name }) => name);

  const speakers = filters.createOrUpdate({
    ...form,
    widgetConfigId,
    isGamePlayerSelector: true,
    communityId,
  });
  expect(speakers).toMatchObject({ key: "speakers", collectionName: "filters" });
  expect([usedByList(), filters.findForGame(communityId)?.name]).toEqual([["Speakers"], "Speakers"]);

  // The list and a campaign take up a new filter in one call, and the list leaves the first one.
  const staff = filters.createOrUpdate({ ...form, name: "Staff", widgetConfigId, campaignId, communityId });
  expect(usedByList()).toEqual(["Staff"]);
  // With an _id the first filter is renamed and taken up again. The other loses the list but keeps
  // its campaign.
  filters.createOrUpdate({ ...form, _id: speakers?._id, name: "On stage", widgetConfigId, communityId });
  expect(usedByList()).toEqual(["On stage"]);
  expect(filters.findOne(staff?._id)).toMatchObject({ widgetConfigIds: [], campaignIds: [campaignId] });

  // Under another community's id nothing matches, so the campaign keeps its filter.
  filters.unset({ campaignId, communityId: randomId() });
  expect(filters.findOne({ campaignIds: campaignId })?.name).toBe("Staff");
  filters.unset({ widgetConfigId, campaignId, isGamePlayerSelector: true, communityId });
  expect([usedByList(), filters.findForGame(communityId)]).toEqual([[], undefined]);
  expect(filters.find({ communityId }).count()).toBe(2);

  // The _id exists, but in another community: the call throws and leaves no new filter behind.
  const foreign = { ...form, _id: staff?._id, name: "Mine", communityId: randomId(), widgetConfigId };
  expect(() => filters.createOrUpdate(foreign)).toThrow("no such filter");
  expect(filters.find({ name: "Mine" }).count()).toBe(0);
});

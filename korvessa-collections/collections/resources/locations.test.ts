/*
 * Checks how locations stay in step with the records that point at them: marks on maps, meetings,
 * booths and time slot sets. Each test makes its own community, writes through the collections so
 * that their hooks run, and reads the records back. The steps within a test build on each other,
 * so their order matters.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { setLocationMapped } from "korvessa-collections/collections/locations/helpers";
import { randomId } from "korvessa-platform/random";
import { MAP_FEATURE_TYPES } from "korvessa-utilities/constants/maps";
import { expect, test } from "vitest";

const locations = getCollection("resources-locations");
const features = getCollection("maps-features");

test("locations know the maps that show them, and the maps go with their picture", () => {
  const { communityId } = testEvent([]);
  const hall = locations.insert({ communityId, name: "Great Hall" });
  // Stored without hooks, as the test needs no more than a record for the map to refer to.
  const overlayImageId = getCollection("images").insert(
    { communityId, url: "https://a.example/plan.png" },
    { noHooks: true },
  );
  const mapId = getCollection("maps").insert({ communityId, name: "Ground floor", overlayImageId });
  // The mark ties the map to the hall. Inserting it is what turns on the hall's `isMapped`, which
  // the test never sets by hand up to here.
  const mark = { communityId, mapId, locationId: hall, type: MAP_FEATURE_TYPES.POINT, coordinates: [[1, 2]] };
  const id = features.insert(mark);
  expect(locations.findOne(hall)?.isMapped).toBe(true);
  expect(features.findOne(id)?.getLocation()?.name).toBe("Great Hall");
  expect(getCollection("maps").findOne(mapId)?.getOverlayImage()?._id).toBe(overlayImageId);

  // The selector names the old name, which no longer matches after the write. The mark is still
  // refreshed, because the hook goes by the changed ids. A single entry is expected, so the old
  // name must not linger beside the new one.
  locations.update({ communityId, name: "Great Hall" }, { $set: { name: "Small Hall" } });
  expect(features.findOne(id)?._searchCache).toMatchObject([{ value: "small hall" }]);

  // Taken after the renaming, so that the comparison below shows that losing the map changes
  // `isMapped` but leaves `updatedAt` alone.
  const { updatedAt } = locations.findOne(hall) ?? {};
  getCollection("maps").remove(mapId);
  expect(features.findOne(id)).toBeUndefined();
  expect(getCollection("images").findOne(overlayImageId)).toBeUndefined();
  expect(locations.findOne(hall)).toMatchObject({ isMapped: false, updatedAt });
  // Sets the flag directly for whatever the selector matches, even though no mark is left.
  setLocationMapped({ communityId }, true);
  expect(locations.findOne(hall)?.isMapped).toBe(true);
});

test("what was held in a removed room, and whose booth it was, goes on without a place", () => {
  const { communityId } = testEvent([]);
  // The empty defaults satisfy the type checker, for which an array element may be undefined.
  const [hall = "", lounge = ""] = ["Hall", "Lounge"].map((name) => locations.insert({ communityId, name }));
  const meetings = getCollection("meetings");
  const session = { communityId, startsAt: at(1, "09:00"), duration: 30 };
  // One meeting in each room: the one in the lounge shows that the removal touches nothing held
  // elsewhere.
  const [talk = "", other = ""] = [hall, lounge].map((locationId) =>
    meetings.insert({ ...session, name: "Talk", locationId }),
  );
  const organizations = getCollection("organizations-profiles");
  const organizationId = randomId();
  const booth = organizations.insert({ communityId, organizationId, name: "Acme", locationId: hall });
  locations.remove({ _id: hall, communityId });
  // The field has to be gone altogether; a null left in its place would fail this.
  expect(meetings.findOne(talk)).not.toHaveProperty("locationId");
  expect(organizations.findOne(booth)).not.toHaveProperty("locationId");
  expect(meetings.findOne(other)?.locationId).toBe(lounge);
});

test("locations offer the slots that they are given, else those of all sets", () => {
  const { communityId } = testEvent([]);
  const sets = getCollection("meetings-timeSlotSets");
  const [hall = "", lounge = ""] = ["Hall", "Lounge"].map((name) => locations.insert({ communityId, name }));
  const morning = { communityId, startsAt: at(1, "09:00"), endsAt: at(1, "10:00"), breakDuration: 5 };
  const set = sets.insert({ ...morning, _locationsIds: [hall] });
  const foundFor = (timeSlotSetId: string) =>
    locations
      .findBy("search", { communityId, timeSlotSetId, sortBy: [{ field: "name", order: 1 }] })
      .map(({ name }) => name);
  expect(locations.findOne(hall)?.timeSlotSetsIds).toEqual([set]);
  // The hall is found because the set is its own, the lounge because it has no sets and so takes
  // them all.
  expect(foundFor(set)).toEqual(["Hall", "Lounge"]);
  // Moving the set has to update both sides: the hall loses the field entirely, not just the
  // entry, and the lounge gains it.
  sets.update(set, { $set: { _locationsIds: [lounge] } });
  expect(locations.findOne(hall)).not.toHaveProperty("timeSlotSetsIds");
  expect(locations.findOne(lounge)?.timeSlotSetsIds).toEqual([set]);

  const community = getCollection("communities").findOne(communityId);
  if (!community) throw new Error("There is no community");
  const times = (day?: Date) =>
    sets
      .findOne(set)
      ?.timeSlots(community, day)
      .map(({ startsAtInTimeZone }) => startsAtInTimeZone.format("HH:mm"));
  // By the clocks of Berlin; the last slot may begin when the set ends.
  expect(times()).toEqual(["11:00", "11:20", "11:40", "12:00"]);
  // Just the day counts, not the hour: noon lies after the set's end at 10:00, yet all four slots
  // come back. They start 20 minutes apart, 5 of which are the break.
  expect(times(at(1, "12:00"))).toEqual(times());
  expect(times(at(2, "12:00"))).toEqual([]);

  sets.remove(set);
  expect(locations.findOne(lounge)).not.toHaveProperty("timeSlotSetsIds");
});

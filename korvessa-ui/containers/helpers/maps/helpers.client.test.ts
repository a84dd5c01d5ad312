/*
 * Shows a map to a signed-in member until its one place, "mark", has reached the browser, then
 * hands that same place three times to `getMapsFeaturesRelated`. What counts is the number of
 * `findBy` calls on the organisations: a lookup for each place would make three.
 */
import { getMapsFeaturesRelated } from "korvessa-ui/containers/helpers/maps/helpers";
import { mapWithRelatedData } from "korvessa-ui/containers/helpers/maps/for-related-data";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { expect, test, vi } from "vitest";

const { id, show, signInAs } = await visitWithPage();

test("however many places a map has, who is there is looked up once", async () => {
  await signInAs("A");
  const brought = show(mapWithRelatedData(), { communityId: id("communityId"), mapId: id("plan") });
  await vi.waitFor(() => expect(brought()).toMatchObject({ mapsFeatures: ["mark"] }));
  const [mark] = getCollection(COLLECTIONS_NAMES.MAPS_FEATURES)
    .find({ mapId: id("plan") })
    .fetch();
  if (!mark) throw new Error("The map has no places");
  // The spy still calls the real `findBy`, so the results below come from real records. Nothing is
  // awaited from here on, so lookups by the map on show cannot slip into the count.
  const look = vi.spyOn(getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES), "findBy");
  const related = getMapsFeaturesRelated([mark, mark, mark]);
  expect(look).toHaveBeenCalledTimes(1);
  expect(related[mark._id]?.organizations).toHaveLength(1);
  expect(related[mark._id]?.meetings).toHaveLength(1);
});

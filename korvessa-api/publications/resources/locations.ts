/*
 * Publishes locations by id, for a whole community, or as a search that also brings the map
 * features pointing at the places found.
 */
import { whatIsAt } from "korvessa-api/publications/maps/maps";
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MAPS_FEATURES, RESOURCES_LOCATIONS, RESOURCES_LOCATIONS_SEARCH } = COLLECTIONS_NAMES;

publication("resources/locations#byId", ({ find }) => find(RESOURCES_LOCATIONS, "id"));
publication("resources/locations#byCurrentCommunity", ({ find }) => find(RESOURCES_LOCATIONS, "community"));

/** Places to choose from, with what can be found there. */
publication("resources/locations#bySearch", (ask) => {
  const locations = ask.find(RESOURCES_LOCATIONS, "search");
  // The related queries take these ids, so they cover the places this search found and not the
  // community's others.
  const ids = locations.values();
  return [
    locations.published(RESOURCES_LOCATIONS_SEARCH),
    ask.select(MAPS_FEATURES, { locationId: { $in: ids } }),
    ...whatIsAt(ids, ask),
  ];
});

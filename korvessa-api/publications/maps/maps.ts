import { type Ask, publication } from "korvessa-api/publications/publication";
import type { Found } from "korvessa-api/utils/access/readable";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { IMAGES, MAPS, MAPS_FEATURES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

const withImage = (maps: Found, { select }: Ask): readonly Found[] => [
  maps,
  select(IMAGES, { _id: { $in: maps.values("overlayImageId") } }),
];

/** What can be found at places: booths and meetings. */
export const whatIsAt = (locationsIds: readonly string[], { select }: Ask): readonly Found[] =>
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES, COLLECTIONS_NAMES.MEETINGS].map((name) =>
    select(name, { locationId: { $in: locationsIds } }),
  );

/** A map with all that is drawn on it; unless one is named, the first that has an image. */
publication("maps/maps#byIdForMapWidget", (ask) => {
  const { terms, find, select } = ask;
  const id = textOf(terms, "id");
  const map = id
    ? find(MAPS, "id", { id })
    : select(MAPS, { overlayImageId: { $ne: null } }, { sort: { createdAt: 1 }, limit: 1 });
  return [
    ...withImage(map, ask),
    select(MAPS_FEATURES, { mapId: { $in: map.values() } }),
    terms["shouldPublishMapsForSelect"] === true && find(MAPS, "community", {}),
  ].flat();
});

/** A map with its places, and what can be found there. */
publication("maps/maps#byIdAndRelated", (ask) => {
  const { find, select } = ask;
  const map = find(MAPS, "id");
  const features = select(MAPS_FEATURES, { mapId: { $in: map.values() } });
  const locations = select(RESOURCES_LOCATIONS, { _id: { $in: features.values("locationId") } });
  return [...withImage(map, ask), features, locations, ...whatIsAt(locations.values(), ask)];
});

/** Where a place is. */
publication("maps/maps#byLocation", (ask) => {
  const { terms, find, select } = ask;
  const id = textOf(terms, "locationId");
  if (!id) return null;
  const features = select(MAPS_FEATURES, { locationId: id });
  const maps = select(MAPS, { _id: { $in: features.values("mapId") } });
  return [features, find(RESOURCES_LOCATIONS, "id", { id }), ...withImage(maps, ask)];
});

/** A place on a map, with what can be found there. */
publication("maps/features#byIdForLocationPopup", (ask) => {
  const feature = ask.find(MAPS_FEATURES, "id");
  const locationsIds = feature.values("locationId");
  const location = ask.select(RESOURCES_LOCATIONS, { _id: { $in: locationsIds } });
  return [feature, location, ...whatIsAt(locationsIds, ask)];
});

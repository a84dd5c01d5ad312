/*
 * Finds the map on which a location is marked by going from the location to its feature and from
 * the feature to the map. One subscription brings all the documents, which are then read from the
 * local collections. The view gets either feature and map together or none of the added
 * properties.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { IMAGES, MAPS, MAPS_FEATURES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

type Needed = CommunityProps & Readonly<{ locationId?: string | null | undefined }>;

type Added = Readonly<{
  feature?: RecordIn<typeof MAPS_FEATURES>;
  /**
   * May be undefined even when the map is found, and so may the overlay image.
   */
  location?: RecordIn<typeof RESOURCES_LOCATIONS> | undefined;
  map?: RecordIn<typeof MAPS>;
  mapOverlayImage?: RecordIn<typeof IMAGES> | undefined;
}>;

/** Brings the map on which a location is marked. */
export const mapByLocationData = () =>
  composeWithTracker(
    ({ communityId, locationId }: Needed, onData: OnData<Added>) => {
      if (!communityId || !locationId) return onData(null, {});
      // Nothing may be concluded before loading ends: until then a missing feature could just mean
      // that it has not arrived.
      if (subscribe("maps/maps#byLocation", { locationId, communityId }).isLoading()) return;
      const feature = getCollection(MAPS_FEATURES).findOne({ locationId });
      const map = feature?.mapId ? getCollection(MAPS).findOne(feature.mapId) : undefined;
      // Loaded, but the location is not marked or its map is absent: the view is drawn without a
      // map.
      if (!feature || !map) return onData(null, {});
      onData(null, {
        feature,
        location: getCollection(RESOURCES_LOCATIONS).findOne(locationId),
        map,
        mapOverlayImage: map.overlayImageId ? getCollection(IMAGES).findOne(map.overlayImageId) : undefined,
      });
    },
    { propsToWatch: "locationId" },
  );

/*
 * Loads a map together with its features, their locations and whatever is related to them, through
 * a single subscription. After loading, the map is read first, then its features, and the features
 * lead to the locations and the related records. Nothing is handed on until the map is there.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { getMapsFeaturesRelated, type RelatedToFeature } from "korvessa-ui/containers/helpers/maps/helpers";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { IMAGES, MAPS, MAPS_FEATURES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

type Needed = CommunityProps & Readonly<{ mapId?: string | null | undefined }>;

type Added = Readonly<{
  map: RecordIn<typeof MAPS>;
  mapOverlayImage: RecordIn<typeof IMAGES> | undefined;
  mapsFeatures: RecordIn<typeof MAPS_FEATURES>[];
  locations: RecordIn<typeof RESOURCES_LOCATIONS>[];
  /**
   * Keyed by the feature's id; an entry lists the locations, organizations and meetings found
   * there.
   */
  mapsFeaturesRelated: Readonly<Record<string, RelatedToFeature>>;
}>;

/** Brings a map with all that is marked on it, and what is to be found there. */
export const mapWithRelatedData = () =>
  composeWithTracker(
    ({ communityId, mapId }: Needed, onData: OnData<Added>) => {
      // Returns without calling onData, so the view gets no data at all, unlike mapByLocationData,
      // which hands on an empty object. Every property of Added is required, and the view can rely
      // on that.
      if (!communityId || !mapId) return;
      if (subscribe("maps/maps#byIdAndRelated", { id: mapId, communityId }).isLoading()) return;
      const map = getCollection(MAPS).findOne(mapId);
      // A map that is missing after loading is treated like a missing id.
      if (!map) return;
      const mapsFeatures = getCollection(MAPS_FEATURES).find({ mapId }).fetch();
      // Features may share a location; the query below still returns that place once.
      const locationsIds = mapsFeatures.map(({ locationId }) => locationId);
      onData(null, {
        map,
        mapOverlayImage: map.overlayImageId ? getCollection(IMAGES).findOne(map.overlayImageId) : undefined,
        mapsFeatures,
        locations: getCollection(RESOURCES_LOCATIONS)
          .find({ _id: { $in: locationsIds } })
          .fetch(),
        mapsFeaturesRelated: getMapsFeaturesRelated(mapsFeatures),
      });
    },
    { propsToWatch: "mapId" },
  );

/*
 * Collects the features of the shown map and of the community's other maps, with their locations
 * and related records. It subscribes to each map and passes on at once what the collections hold,
 * without asking whether a subscription is ready, so an early result may be partial.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { getMapsFeaturesRelated } from "korvessa-ui/containers/helpers/maps/helpers";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { uniq } from "korvessa-vendor/lodash";

type Needed = CommunityProps & Readonly<{ mapId?: string | undefined }>;

type Added = Readonly<{
  /** The places of all maps: whoever looks for one need not know which map has it. */
  searchedFeatures?: RecordIn<"maps-features">[];
  locations?: RecordIn<"resources-locations">[];
  mapsFeaturesRelated?: ReturnType<typeof getMapsFeaturesRelated>;
}>;

/** Brings the names of places and who is there, which the search looks through. The map need not wait. */
export const withPlaces = composeWithTracker(
  ({ communityId, mapId }: Needed, onData: OnData<Added>) => {
    // The empty object still counts as a result; nothing is subscribed to.
    if (!communityId || !mapId) return onData(null, {});
    const maps = getCollection(COLLECTIONS_NAMES.MAPS).find({ communityId }).fetch();
    // The shown map comes first, and is there even while the list of maps is empty. If the list
    // has it too, `uniq` keeps one: m1 with [m1, m2] gives [m1, m2].
    const mapsIds = uniq([mapId, ...maps.map(({ _id }) => _id)]);
    for (const id of mapsIds) subscribe("maps/maps#byIdAndRelated", { id, communityId });
    const features = getCollection(COLLECTIONS_NAMES.MAPS_FEATURES)
      .find({ mapId: { $in: mapsIds } })
      .fetch();
    const ids = features.map(({ locationId }) => locationId);
    onData(null, {
      searchedFeatures: features,
      locations: getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS)
        .find({ _id: { $in: ids } })
        .fetch(),
      mapsFeaturesRelated: getMapsFeaturesRelated(features),
    });
  },
  { propsToWatch: ["mapId"] },
  { composerName: "placesOfMap" },
);

import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { getMapsFeaturesRelated } from "korvessa-ui/containers/helpers/maps/helpers";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps & Readonly<{ mapId?: string | undefined }>;

type Added = Readonly<{
  locations?: RecordIn<"resources-locations">[];
  mapsFeaturesRelated?: ReturnType<typeof getMapsFeaturesRelated>;
}>;

/** Brings the names of a map's places and who is there, which the search looks through. The map need not wait. */
export const withPlaces = composeWithTracker(
  ({ communityId, mapId }: Needed, onData: OnData<Added>) => {
    if (!communityId || !mapId) return onData(null, {});
    subscribe("maps/maps#byIdAndRelated", { id: mapId, communityId });
    const features = getCollection(COLLECTIONS_NAMES.MAPS_FEATURES).find({ mapId }).fetch();
    const ids = features.map(({ locationId }) => locationId);
    onData(null, {
      locations: getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS)
        .find({ _id: { $in: ids } })
        .fetch(),
      mapsFeaturesRelated: getMapsFeaturesRelated(features),
    });
  },
  { propsToWatch: ["mapId"] },
  { composerName: "placesOfMap" },
);

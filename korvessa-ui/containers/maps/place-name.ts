/*
 * Answers up to twice: first with no map, so that the name can be drawn, then with a `mapId` if a
 * feature for the location is found.
 */
import { PlaceName as PlaceNameView } from "korvessa-ui/components/maps/place-name";
import { getCollection } from "korvessa-platform/collection/registry";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{
  location: Readonly<{
    _id?: string | undefined;
    name?: string | undefined;
    communityId?: string | undefined;
    isMapped?: boolean | undefined;
  }>;
}>;

/** Looks for the map that shows a place. Its name need not wait. */
export const PlaceName = composeWithTracker(
  ({ location }: Needed, onData: OnData<Readonly<{ mapId?: string | undefined }>>) => {
    // Must stay before the early return, or places without a map would get no answer.
    onData(null, {});
    const { _id: locationId, communityId, isMapped } = location;
    // A place such as { name: "Online" } ends here, without a subscription.
    if (!isMapped || !locationId || !communityId) return;
    subscribe("maps/maps#byLocation", { locationId, communityId });
    const [feature] = getCollection(COLLECTIONS_NAMES.MAPS_FEATURES).find({ locationId }).fetch();
    // Without a feature the first answer stands.
    if (feature) onData(null, { mapId: feature.mapId });
  },
  { propsToWatch: ["location"] },
  { composerName: "mapOfPlace" },
)(PlaceNameView);

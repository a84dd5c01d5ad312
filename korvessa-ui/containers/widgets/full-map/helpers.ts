/*
 * Holds which map, places and view are selected, and finds the map that fits. The address gives
 * only the beginning; afterwards each change goes through one function into the state and back to
 * the address. The selected ids then flow down as props to the step that looks up the map and what
 * lies on it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { mapByIdForMapWidgetData } from "korvessa-ui/containers/helpers/maps/by-id-for-map-widget-data";
import { writeSelection } from "korvessa-ui/containers/widgets/full-map/selection";
import type { Selection } from "korvessa-ui/containers/widgets/full-map/selection";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWhileDrawn } from "korvessa-ui/util/compose/compose-while-drawn";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";
import { useCallback, useRef, useState } from "korvessa-vendor/react";

const { MAPS } = COLLECTIONS_NAMES;

type VenueMap = RecordIn<typeof MAPS>;

/** Keeps what is selected, beginning with what the address says. */
function useSelection({ selectedMapId, selectedLocationIds, selectedView }: Selection) {
  // React reads this argument at the first drawing only, so later props do not move the selection.
  const [selection, setSelection] = useState<Selection>({ selectedMapId, selectedLocationIds, selectedView });
  // Two changes may follow each other before anything is drawn: one pop-up closes, the next one opens.
  const latestRef = useRef(selection);
  // Merges a partial change into the newest selection, which may not be drawn yet. With place a
  // selected, leaving a and choosing b in one go gives [] and then [b]; starting from the drawn
  // state would give [a, b].
  const change = useCallback((to: (selection: Selection) => Partial<Selection>): Selection => {
    const next = { ...latestRef.current, ...to(latestRef.current) };
    latestRef.current = next;
    setSelection(next);
    writeSelection(next);
    return next;
  }, []);
  // Made once, so the handlers stay the same from drawing to drawing. That works because `change`
  // reads the ref and not a selection it has captured.
  const [handlers] = useState(() => ({
    setSelectedMapId: (mapId: string) =>
      change(() => ({ selectedMapId: mapId, selectedLocationIds: [], selectedView: {} })),
    selectLocationId: ({ locationId, mapId }: Readonly<{ locationId?: string; mapId?: string }>) =>
      change((now) => {
        const selected = locationId ? [locationId] : [];
        // Another map begins at the place that was looked for on it.
        if (mapId && mapId !== now.selectedMapId)
          return { selectedMapId: mapId, selectedLocationIds: selected, selectedView: {} };
        // On the same map places add up without doubles: [a] and b give [a, b], [a] and a stay
        // [a].
        return { selectedLocationIds: uniq([...now.selectedLocationIds, ...selected]) };
      }),
    unselectLocationId: (locationId: string) =>
      change((now) => ({ selectedLocationIds: now.selectedLocationIds.filter((id) => id !== locationId) })),
    // A part that is not given keeps its value: a zoom alone leaves the center alone.
    selectView: ({ center, zoom }: Selection["selectedView"]) =>
      change(({ selectedView: view }) => ({
        selectedView: { center: center ?? view.center, zoom: zoom ?? view.zoom },
      })),
  }));
  return { ...selection, ...handlers };
}

type Found = Readonly<{
  map?: VenueMap;
  selectedMapId?: string | undefined;
  selectedLocationIds: readonly string[];
}>;

type Shown = Readonly<{
  maps: VenueMap[];
  selectedMap?: VenueMap;
  mapId?: string;
  mapOverlayImage?: ReturnType<VenueMap["getOverlayImage"]>;
  mapsFeatures?: ReturnType<VenueMap["getMapFeatures"]>;
  selectedLocations?: readonly Readonly<{ _id: string }>[];
}>;

/** Chooses a map, and says what is on it. */
const withShownMap = composeWhileDrawn(
  ({ map, selectedMapId, selectedLocationIds }: Found, onData: OnData<Shown>) => {
    const maps = getCollection(MAPS).find({}).fetch();
    // The map in the props wins, then the selected id, then the first map with an overlay image,
    // so an unknown id still ends at a map if one has such an image.
    const selectedMap =
      map ??
      maps.find(({ _id }) => _id === selectedMapId) ??
      maps.find(({ overlayImageId }) => overlayImageId);
    // Without a map there is no `mapId` either, and the step that fetches places then adds
    // nothing.
    if (!selectedMap) return onData(null, { maps });
    onData(null, {
      maps,
      selectedMap,
      mapId: selectedMap._id,
      mapOverlayImage: selectedMap.getOverlayImage(),
      mapsFeatures: selectedMap.getMapFeatures(),
      selectedLocations: selectedLocationIds.map((_id) => ({ _id })),
    });
  },
  { propsToWatch: ["map", "selectedMapId", "selectedLocationIds"] },
  { composerName: "shownMap" },
);

/** Lets somebody go from map to map and from place to place. */
export const mapSelectionComposers = compose(
  adds("withMapSelection", useSelection),
  mapByIdForMapWidgetData(),
  withShownMap,
);

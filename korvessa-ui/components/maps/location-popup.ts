/*
 * Finds the layers that mark given places on a Leaflet map and opens their pop-ups, on request
 * after moving the map to each. Nothing happens before the map is there, and places without a
 * layer are passed over.
 */
import { focusToFeature } from "korvessa-ui/components/maps/focus-to-feature";
import type { MapRef } from "korvessa-ui/components/maps/focus-to-feature";
import type { FeatureLayer } from "korvessa-ui/components/maps/layers";
import { textOf } from "korvessa-utilities/common/operation";
import type { Layer, Map as LeafletMap } from "korvessa-vendor/leaflet";

const marksPlace = (layer: Layer): layer is FeatureLayer => textOf(layer.options, "locationId") !== undefined;

/** The layers that mark these places. */
export function findLayers(map: LeafletMap, locationsIds: readonly string[]): FeatureLayer[] {
  const found: FeatureLayer[] = [];
  // This goes through whatever is on the map, backgrounds and groups too, so layers without a
  // `locationId` are left out. What is found stands in the order of the map's layers, not of the
  // ids.
  map.eachLayer((layer) => {
    if (marksPlace(layer) && locationsIds.includes(layer.options.locationId ?? "")) found.push(layer);
  });
  return found;
}

type Options = Readonly<{
  selectedLocations: readonly Readonly<{ _id: string }>[];
  /** Brings the places into view. */
  focus?: boolean | undefined;
}>;

/** Opens the pop-ups of these places. */
export function openPopups($map: MapRef, { selectedLocations, focus = false }: Options): void {
  if (!$map.current) return;
  const layers = findLayers(
    $map.current,
    selectedLocations.map(({ _id }) => _id),
  );
  for (const layer of layers) {
    // Each would close the one before it.
    const popup = layer.getPopup();
    // Set at each call, since the option stays with the pop-up: one opened among three gets false,
    // and true again when it is later opened alone.
    if (popup) popup.options.autoClose = layers.length === 1;
    if (focus) focusToFeature($map, { layer });
    layer.openPopup();
  }
}

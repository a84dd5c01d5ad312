import type { FeatureLayer } from "korvessa-ui/components/maps/layers";
import type { Map as LeafletMap } from "korvessa-vendor/leaflet";
import type { RefObject } from "korvessa-vendor/react";

/** By this reference the parts around a map reach it. */
export type MapRef = RefObject<LeafletMap | null>;

/** Moves the map to a shape. */
export function focusToFeature(
  { current: map }: MapRef,
  { layer }: Readonly<{ layer?: FeatureLayer | undefined }>,
): void {
  if (!map || !layer) return;
  if ("getLatLng" in layer) map.panTo(layer.getLatLng());
  else map.fitBounds(layer.getBounds(), { padding: [40, 40], maxZoom: Math.max(map.getZoom(), 1) });
}

import {
  FEATURE_LEAFLET_MAPPING,
  FEATURE_MAPPING,
  FEATURE_TYPES,
} from "korvessa-ui/components/maps/constants";
import type { LayerKind } from "korvessa-ui/components/maps/constants";
import { HtmlIcon } from "korvessa-ui/components/maps/html-icon";
import { toShown, toStored } from "korvessa-ui/components/maps/scale";
import type { Point } from "korvessa-ui/components/maps/scale";
import type { MapFeatureType } from "korvessa-utilities/constants/maps";
import L from "korvessa-vendor/leaflet";
import type { Layer, LatLng, LayerOptions, Marker, Polygon } from "korvessa-vendor/leaflet";

/** A shape that marks a place. */
export type Feature = Readonly<{
  _id?: string | undefined;
  type: MapFeatureType;
  coordinates: readonly (readonly number[])[];
  mapId?: string | undefined;
  locationId?: string | undefined;
}>;

/** A layer knows what it marks. */
export type FeatureLayer = (Marker | Polygon) &
  Readonly<{
    options: LayerOptions & Readonly<{ featureId?: string; locationId?: string; type: MapFeatureType }>;
  }>;

/** The pin of a place that is a point. */
export class CustomMarkIcon extends HtmlIcon {
  constructor(className = "leaflet-map_shape m-point") {
    super({
      html: '<i class="fas fa-map-marker-alt"></i>',
      className,
      iconSize: [32, 32],
      iconAnchor: [16, 30],
    });
  }
}

/** The layer of a stored shape; nothing for a kind that nobody can draw. */
export function toLayer(feature: Feature, coefficient: number): FeatureLayer | undefined {
  const { _id: featureId, locationId, type } = feature;
  const className = `leaflet-map_shape m-${type.toLowerCase()}`;
  const points = toShown(feature.coordinates, coefficient);
  const options = { featureId, locationId, className, type, feature: { ...feature, coordinates: points } };
  const [first] = points;
  if (!first) return undefined;
  const layers: Readonly<Record<MapFeatureType, () => Layer>> = {
    [FEATURE_TYPES.POINT]: () => L.marker(first, { ...options, icon: new CustomMarkIcon(className) }),
    [FEATURE_TYPES.RECTANGLE]: () => L.rectangle(L.latLngBounds(points), options),
    [FEATURE_TYPES.POLYGON]: () => L.polygon(points, options),
  };
  const layer = Object.hasOwn(layers, type) ? layers[type]() : undefined;
  return layer && isFeatureLayer(layer) ? layer : undefined;
}

const isFeatureLayer = (layer: Layer): layer is FeatureLayer =>
  (layer instanceof L.Marker || layer instanceof L.Polygon) && "type" in layer.options;

const isPoint = (value: unknown): value is LatLng => value instanceof L.LatLng;

/** The outline as the map has it; of a shape with holes the outer one. */
function outlineOf(layer: Layer): Point[] {
  if (layer instanceof L.Marker) return [toPoint(layer.getLatLng())];
  if (!(layer instanceof L.Polygon)) return [];
  const [ring] = layer.getLatLngs();
  return (Array.isArray(ring) ? ring.flat() : []).filter(isPoint).map(toPoint);
}

const toPoint = ({ lat, lng }: LatLng): Point => [lat, lng];

type Place = Readonly<{ coefficient: number; mapId: string; locationId: string | undefined }>;

/** What is to be stored of a layer that somebody has drawn, whose kind the tools tell, or has reshaped. */
export function toFeature(
  layer: Layer,
  { coefficient, mapId, locationId }: Place,
  kind?: LayerKind,
): Feature {
  const known = isFeatureLayer(layer) ? layer.options : undefined;
  return {
    _id: known?.featureId,
    type: FEATURE_MAPPING[kind ?? FEATURE_LEAFLET_MAPPING[known?.type ?? FEATURE_TYPES.POLYGON]],
    mapId,
    locationId,
    coordinates: toStored(outlineOf(layer), coefficient),
  };
}

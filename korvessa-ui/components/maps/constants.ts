import { MAP_FEATURE_TYPES } from "korvessa-utilities/constants/maps";
import type { MapFeatureType } from "korvessa-utilities/constants/maps";
import { table } from "korvessa-utilities/constants/table";
import type { ValueOf } from "korvessa-utilities/constants/table";

/** The kinds of shapes as they are stored. */
export const FEATURE_TYPES = MAP_FEATURE_TYPES;

/** The kinds of layers that the map's drawing tools know. */
export const LEAFLET_FEATURE_TYPES = table({ MARKER: "marker", RECTANGLE: "rectangle", POLYGON: "polygon" });
export type LayerKind = ValueOf<typeof LEAFLET_FEATURE_TYPES>;

export const FEATURE_MAPPING: Readonly<Record<LayerKind, MapFeatureType>> = table({
  marker: FEATURE_TYPES.POINT,
  rectangle: FEATURE_TYPES.RECTANGLE,
  polygon: FEATURE_TYPES.POLYGON,
});

export const FEATURE_LEAFLET_MAPPING: Readonly<Record<MapFeatureType, LayerKind>> = table({
  Point: LEAFLET_FEATURE_TYPES.MARKER,
  Rectangle: LEAFLET_FEATURE_TYPES.RECTANGLE,
  Polygon: LEAFLET_FEATURE_TYPES.POLYGON,
});

export const FEATURE_ICON: Readonly<Record<MapFeatureType, string>> = table({
  Point: "map-marker",
  Rectangle: "vector-square",
  Polygon: "draw-polygon",
});

/** The button that begins to draw a kind of shape, by the class that the drawing tools give it. */
export const FEATURE_CONTROLS: Readonly<Record<LayerKind, string>> = table({
  marker: ".leaflet-pm-icon-marker",
  rectangle: ".leaflet-pm-icon-rectangle",
  polygon: ".leaflet-pm-icon-polygon",
});

export const DEFAULT_CONTROL = FEATURE_CONTROLS.rectangle;

import { table, type ValueOf } from "./table";

export const MAP_FEATURE_TYPES = table({ POINT: "Point", RECTANGLE: "Rectangle", POLYGON: "Polygon" });
export type MapFeatureType = ValueOf<typeof MAP_FEATURE_TYPES>;

/** How near a map preview shows its location. */
export const MAP_ZOOM_CONFIGS = table({ CLOSE: "CLOSE", FAR: "FAR" });
export const DEFAULT_MAP_ZOOM_CONFIG = MAP_ZOOM_CONFIGS.CLOSE;

import "leaflet/dist/leaflet.css";

/** Needs a window when it loads: reach it, and what builds on it, through a lazily loaded component. */
export { default } from "leaflet";
export type * from "leaflet";

/** Loading this module gives every map its drawing and editing tools, under `map.pm`. */
import "korvessa-vendor/leaflet/global";
import "@geoman-io/leaflet-geoman-free";
import "@geoman-io/leaflet-geoman-free/dist/leaflet-geoman.css";

export { default } from "leaflet";
export type { PM } from "leaflet";

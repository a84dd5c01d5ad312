// Maps get their drawing tools when they are made, so these have to be there first.
import "korvessa-vendor/leaflet-geoman";

export { default } from "korvessa-ui/components/maps/venue-map";

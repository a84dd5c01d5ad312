export { default as Locations, LocationsSearch } from "korvessa-collections/collections/resources/locations";

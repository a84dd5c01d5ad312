export { default as byCommunity } from "korvessa-collections/query-builders/by-community";
export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byIds } from "korvessa-collections/query-builders/by-community-and-ids";
export { default as byMap } from "./by-map";
export { default as byMapAndLocation } from "./by-map-and-location";
export { default as bySearch } from "./by-search";

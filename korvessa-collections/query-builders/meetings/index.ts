export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byLocationIds } from "korvessa-collections/query-builders/by-location-ids";
export { default as bySelection } from "korvessa-collections/query-builders/by-selection";
export { default as byCommunity } from "./by-community";
export { byIds } from "./by-ids";
export { default as bySearch } from "./by-search";
export { default as bySearchForApi } from "./by-search-for-api";

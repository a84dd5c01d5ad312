export { default as byCommunity } from "korvessa-collections/query-builders/by-community";
export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byIds } from "korvessa-collections/query-builders/by-community-and-ids";
export { default as byCollectionName } from "./by-collection-name";
export { default as bySearchForApi } from "./by-search-for-api";

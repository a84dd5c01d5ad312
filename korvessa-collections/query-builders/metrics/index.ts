export { default as byCommunity } from "korvessa-collections/query-builders/by-community";
export { bySearch } from "./by-search";

export { default as byCommunity } from "korvessa-collections/query-builders/by-community";
export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byIds } from "korvessa-collections/query-builders/by-community-and-ids";
export { default as bySite } from "korvessa-collections/query-builders/by-site";
export { default as bySites } from "korvessa-collections/query-builders/by-sites";
export { default as byPage } from "./by-page";
export { default as byRoute } from "./by-route";

export { default as byCommunity } from "korvessa-collections/query-builders/by-community";
export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byIds } from "korvessa-collections/query-builders/by-community-and-ids";
export { default as byLocationIds } from "korvessa-collections/query-builders/by-location-ids";
export { default as bySelection } from "korvessa-collections/query-builders/by-selection";
export { default as byOrganizationId } from "./by-organization-id";
export { default as bySearch } from "./by-search";

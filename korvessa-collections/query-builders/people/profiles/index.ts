export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byIds } from "korvessa-collections/query-builders/by-community-and-ids";
export { byCommunity } from "./by-community";
export { default as byPeopleIds } from "./by-people-ids";
export { default as byPersonId } from "./by-person-id";
export { byScore } from "./by-score";
export { default as bySearch } from "./by-search";
export { default as bySearchForApi } from "./by-search-for-api";
export { default as bySelection } from "./by-selection";

export { default as byId } from "korvessa-collections/query-builders/by-community-and-id";
export { default as byIds } from "korvessa-collections/query-builders/by-community-and-ids";
export { default as byCommunity } from "./by-community";
export { default as bySearch } from "./by-search";
export { default as byTimeSlotSetId } from "./by-time-slot-set-id";

export { default as byCommunity } from "./by-community";
export { default as byId } from "./by-id";
export { default as byIds } from "./by-ids";

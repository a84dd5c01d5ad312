export { default as byAccountId } from "./by-account-id";
export { default as byId } from "./by-id";
export { default as byIds } from "./by-ids";
export { default as bySearch } from "./by-search";
export { default as bySearchForApi } from "./by-search-for-api";
export { default as bySelection } from "./by-selection";
export { default as byUserId } from "./by-user-id";

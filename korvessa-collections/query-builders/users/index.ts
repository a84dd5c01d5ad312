export { default as byAccountIdAndEmailAddress } from "./by-account-id-and-email-address";
export { default as byId } from "./by-id";
export { default as byIds } from "./by-ids";
export { default as bySearch } from "./by-search";

export { findByEnabledForZEMLO } from "./find-by-enabled-for-zemlo";
export { findByHideOnDetails } from "./find-by-hide-on-details";
export { default as findByIsDefault } from "./find-by-is-default";

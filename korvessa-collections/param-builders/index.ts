export { default as excludeBlankBuilder } from "./exclude-blank-builder";
export { default as excludeIds } from "./exclude-ids";
export { default as excludeIsPrivateBuilder } from "./exclude-is-private-builder";
export { default as excludePresentBuilder } from "./exclude-present-builder";
export { default as excludeRemovedBuilder } from "./exclude-removed-builder";
export { default as findByIsPrivateBuilder } from "./find-by-is-private-builder";
export { default as findByIsVisible } from "./find-by-is-visible";
export { default as findByParentIdBuilder } from "./find-by-parent-id-builder";
export * as pageRoutes from "./page-routes";

export { findByLabelSetId } from "korvessa-collections/param-builders/labels";
export { excludeCanceledBuilder } from "./exclude-canceled-builder";
export { default as excludeChildMeetingsBuilder } from "./exclude-child-meetings-builder";
export { findByIsPrivateBuilder } from "./find-by-is-private-builder";

export { default as findByLabelSetId } from "./find-by-label-set-id";

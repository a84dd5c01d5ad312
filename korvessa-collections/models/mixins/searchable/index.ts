export { default as createsSearchEntries } from "./creates-search-entries";
export { default } from "./searchable";

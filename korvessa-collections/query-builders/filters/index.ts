export { default as byFilterTarget } from "./by-filter-target";

export { default as findByRoute } from "./find-by-route";

export { default as location } from "./location";

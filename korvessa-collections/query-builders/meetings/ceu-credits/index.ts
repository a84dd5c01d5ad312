export { byPersonId } from "./by-person-id";

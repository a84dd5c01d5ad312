export { default as findByRolesIds } from "./find-by-roles-ids";
export { default as findByRolesIdsOrPersonId } from "./find-by-roles-ids-or-person-id";

export { withOrganization } from "korvessa-ui/containers/helpers/organizations/by-id-data";
export * as profiles from "korvessa-ui/containers/helpers/organizations/profiles";

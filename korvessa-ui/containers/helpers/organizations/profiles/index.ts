export { default as bySearchData } from "korvessa-ui/containers/helpers/organizations/profiles/by-search-data";
export { default as forOrganizationData } from "korvessa-ui/containers/helpers/organizations/profiles/for-organization-data";

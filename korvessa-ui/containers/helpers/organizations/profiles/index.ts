export { organizationsBySearch as bySearchData } from "korvessa-ui/containers/helpers/organizations/profiles/by-search-data";
export { forOrganizationData } from "korvessa-ui/containers/helpers/organizations/profiles/for-organization-data";

export { default as byIdData } from "korvessa-ui/containers/helpers/meetings/by-id-data";
export { default as byIdsData } from "korvessa-ui/containers/helpers/meetings/by-ids-data";
export { default as bySearchData } from "korvessa-ui/containers/helpers/meetings/by-search-data";
export * as calendarsHelpers from "korvessa-ui/containers/helpers/meetings/calendars";
export { default as forCurrentCommunityData } from "korvessa-ui/containers/helpers/meetings/for-current-community-data";
export * as membershipsHelpers from "korvessa-ui/containers/helpers/meetings/memberships";
export { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
export * as rolesHelpers from "korvessa-ui/containers/helpers/meetings/roles";
export {
  getMeetingFullUrl,
  getMeetingPageType,
  getMeetingUrl,
} from "korvessa-ui/containers/helpers/meetings/urls";

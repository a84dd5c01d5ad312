export { default as byCurrentCommunityData } from "korvessa-ui/containers/helpers/meetings/roles/by-current-community-data";
export { default as byIdData } from "korvessa-ui/containers/helpers/meetings/roles/by-id-data";

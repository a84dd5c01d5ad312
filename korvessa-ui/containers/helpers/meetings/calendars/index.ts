export { default as byCurrentCommunityData } from "korvessa-ui/containers/helpers/meetings/calendars/by-current-community-data";

export { default as byCurrentCommunityData } from "korvessa-ui/containers/helpers/resources/locations/by-current-community-data";
export { default as forMeetingData } from "korvessa-ui/containers/helpers/resources/locations/for-meeting-data";
export { default as forProfileData } from "korvessa-ui/containers/helpers/resources/locations/for-profile-data";

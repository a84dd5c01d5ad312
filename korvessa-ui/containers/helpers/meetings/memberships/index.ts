export { default as byAgenda } from "korvessa-ui/containers/helpers/meetings/memberships/by-agenda";
export { default as byIdData } from "korvessa-ui/containers/helpers/meetings/memberships/by-id-data";
export { default as forMeetingAndPersonData } from "korvessa-ui/containers/helpers/meetings/memberships/for-meeting-and-person-data";
export { default as forMeetingsAndPersonData } from "korvessa-ui/containers/helpers/meetings/memberships/for-meetings-and-person-data";
export { default as forMeetingsAndRolesData } from "korvessa-ui/containers/helpers/meetings/memberships/for-meetings-and-roles-data";
export { default as forPeopleData } from "korvessa-ui/containers/helpers/meetings/memberships/for-people-data";

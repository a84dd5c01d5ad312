export { default as byIdData } from "korvessa-ui/containers/helpers/people/by-id-data";
export { byIds as byIdsData } from "korvessa-ui/containers/helpers/people/by-ids-data";
export { default as forCurrentAccountData } from "korvessa-ui/containers/helpers/people/for-current-account-data";
export { default as forDevicesData } from "korvessa-ui/containers/helpers/people/for-devices-data";
export { default as forMeetingMembershipData } from "korvessa-ui/containers/helpers/people/for-meeting-membership-data";
export { default as forMeetingMembershipsData } from "korvessa-ui/containers/helpers/people/for-meeting-memberships-data";

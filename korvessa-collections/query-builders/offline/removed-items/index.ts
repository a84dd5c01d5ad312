export { default as byAccountId } from "./by-account-id";
export { default as byCommunityId } from "./by-community-id";
export { default as byPersonId } from "./by-person-id";

import { table } from "../table";

/** The tags that a campaign's renderer fills. Templates write them between "{{ " and " }}". */
export const CAMPAIGN_TEMPLATE_TAGS = table({
  COMMUNITY_NAME: "community_name",
  MEETING_NAME: "meeting_name",
  MEETING_REQUESTOR: "meeting_requestor",
  MEETING_MEMBER: "meeting_member",
  MEETING_MEMBER_STATUS: "meeting_member_status",
  MEETING_STARTS_AT: "meeting_starts_at",
  MEETING_URL: "meeting_url",
  MEETING_OTHER_MEMBERS: "meeting_other_members",
  MEETING_LOCATION: "meeting_location",
  MESSAGE_AUTHOR: "message_author",
  MESSAGE_BODY: "message_body",
  MESSAGE_URL: "message_url",
  MESSAGE_PATH: "message_path",
  TALK_NOW_CALLER: "talk_now_caller",
});

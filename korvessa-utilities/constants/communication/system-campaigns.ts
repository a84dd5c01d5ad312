/*
 * Holds the names by which built-in campaigns are recognized. The texts are data as well as
 * labels: the hook that switches on the auto scheduler searches a community's system templates for
 * such a name before it inserts one. If a text changes, campaigns stored under the old one are no
 * longer found, and that hook would add a second template. The keys don't follow the texts closely
 * (`SEND_ADMIN_WELCOME` is "Administrator Welcome"), so take a name from the table instead of
 * deriving it from its key.
 */
import { table, type ValueOf } from "../table";

/** The names of the built-in campaigns. A campaign with `isSystem` and one of these names is that campaign. */
export const SYSTEM_CAMPAIGNS = table({
  SEND_APP_PASSWORD_RESET_LINK: "Send App Password Reset Link",
  SEND_APP_SIGNIN_LINK: "Send App Signin Link",
  SEND_ADMIN_SIGNIN_LINK: "Send Admin Signin Link",
  SEND_ADMIN_WELCOME: "Administrator Welcome",
  SEND_ADMIN_MANY_LEADS: "Administrator Many Leads Notification",
  SEND_ADMIN_END_OF_EVENT_SURVEY: "Administrator End of Event Survey",
  SEND_PUBLIC_MESSAGE_NOTIFICATION: "Public Message Notification",
  SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION: "Public Message Reply Notification",
  SEND_PUBLIC_MEETING_CANCELED_NOTIFICATION: "Public Meeting Canceled Notification",
  SEND_PRIVATE_MESSAGE_NOTIFICATION: "Private Message Notification",
  SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION: "Private Message Reply Notification",
  SEND_PRIVATE_MEETING_NOTIFICATION: "Private Meeting Notification",
  SEND_LEAD_NOTIFICATION: "Lead Notification",
  SEND_ANONYMOUS_PRIVATE_MEETING_NOTIFICATION: "Anonymous Private Meeting Notification",
  SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION: "Private Meeting Canceled Notification",
  SEND_PRIVATE_MEETING_TAKEN_OFF_NOTIFICATION: "Private Meeting Taken Off Notification",
  SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION: "Private Meeting Changed Notification",
  SEND_PRIVATE_MEETING_MEMBERSHIP_CHANGED_NOTIFICATION: "Private Meeting Membership Changed Notification",
  SEND_PUBLIC_MEETING_REMINDER_NOTIFICATION: "Public Meeting Reminder Notification",
  SEND_PRIVATE_MEETING_REMINDER_NOTIFICATION: "Private Meeting Reminder Notification",
  SEND_AUTOSCHEDULER_COMPLETION_NOTIFICATION: "Auto Scheduler Completion Notification",
  SEND_TALK_NOW_MISSED_CALL_NOTIFICATION: "Talk now missed call notification",
});

/**
 * The union of the texts, not of the keys.
 */
export type SystemCampaignName = ValueOf<typeof SYSTEM_CAMPAIGNS>;

import { table, type ValueOf } from "../table";

/** What an outgoing message is about; people switch categories on and off by it. */
export const MESSAGE_CATEGORY = table({
  PASSWORD_RESET_LINK_MESSAGE: "password-reset-link-message",
  AUTH_LINK_MESSAGE: "auth-link-message",
  MESSAGE_FROM_EVENT_PRODUCER: "message-from-event-producer",
  MESSAGE_NOTIFICATION: "message-notification",
  TALK_NOW_MISSED_CALL_NOTIFICATION: "talk-now-missed-call-notification",
  PRIVATE_MEETING_NOTIFICATION: "private-meeting-notification",
  PUBLIC_MEETING_NOTIFICATION: "public-meeting-notification",
  PRIVATE_MEETING_REMINDER: "private-meeting-reminder",
  MEETING_REMINDER: "meeting-reminder",
  DIGEST: "digest",
  ADMIN_REMINDER: "admin-reminder",
  LEAD_NOTIFICATION: "lead-notification",
});

export type MessageCategory = ValueOf<typeof MESSAGE_CATEGORY>;

/** The parts that a digest message can carry. */
export const DIGEST_CONTENT = table({
  MEETINGS_PENDING: "pendingMeetings",
  MEETINGS: "meetings",
  MESSAGES_COMMUNITY: "communityMessages",
  MESSAGES_USER: "userMessages",
});

type CategoryConfig = Readonly<{ digestContent: readonly ValueOf<typeof DIGEST_CONTENT>[] }>;

/** What the messages of a category carry; a category without an entry has no digest. */
export const CONFIG: Readonly<Partial<Record<MessageCategory, CategoryConfig>>> = table({
  [MESSAGE_CATEGORY.PRIVATE_MEETING_REMINDER]: { digestContent: [DIGEST_CONTENT.MEETINGS_PENDING] },
  [MESSAGE_CATEGORY.DIGEST]: {
    digestContent: [DIGEST_CONTENT.MESSAGES_COMMUNITY, DIGEST_CONTENT.MESSAGES_USER],
  },
});

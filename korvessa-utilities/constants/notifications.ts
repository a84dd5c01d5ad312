import { table, type ValueOf } from "./table";

/**
 * What a person can be notified of. Mind the two spellings: a private meeting is "canceled",
 * a public one "cancelled". The types that end in "time" only name preferences.
 */
export const TYPES = table({
  CAMPAIGN: "campaign",
  ENCODED_ROUTE: "encoded-route",
  USER_DEFINED_ROUTE: "user-route",
  MEETING_PUBLIC_REMINDER: "meeting-reminder",
  MEETING_PRIVATE: "meeting-private",
  MEETING_PRIVATE_REMINDER: "meeting-private-reminder",
  MEETING_PRIVATE_MEMBERSHIP_CHANGE: "meeting-private-membership-change",
  MEETING_PRIVATE_CANCELED: "meeting-private-canceled",
  MEETING_PRIVATE_CHANGED: "meeting-private-changed",
  MESSAGE_MEETING: "message-meeting",
  MESSAGE_PRIVATE: "message-private",
  MESSAGE_PUBLIC: "message-public",
  TALK_NOW_MISSED_CALL: "talk-now-missed-call",
  LEAD: "lead",
  MEETING_REMINDER_TIME: "meeting-reminder-time",
  MEETING_CANCELLED: "meeting-cancelled",
  VIRTUAL_TRADESHOW_REMINDER: "virtual-tradeshow-reminder",
  VIRTUAL_TRADESHOW_REMINDER_TIME: "virtual-tradeshow-reminder-time",
  GAMIFICATION_ACHIEVEMENT: "gamification-achievement",
});

export type NotificationType = ValueOf<typeof TYPES>;

/** How many minutes ahead a reminder may come. */
export const REMINDER_TIMES = table({ MIN: 5, MAX: 30 });

const switchedOn = { type: Boolean, optional: true, defaultValue: true } as const;
const reminderTime = {
  type: Number,
  optional: true,
  min: REMINDER_TIMES.MIN,
  max: REMINDER_TIMES.MAX,
} as const;

/** What a field's automatic value sees of the write around it. */
type Write = Readonly<{ sibling(name: string): Readonly<{ value: unknown }>; unset(): void }>;

/**
 * A person's choices as fields of a schema. Notices of cancelled private meetings follow those of public
 * ones: a write that leaves the latter alone cannot change the former either.
 */
export const COMMUNICATION_PREFERENCES = table({
  [TYPES.MESSAGE_PRIVATE]: switchedOn,
  [TYPES.MEETING_PRIVATE]: switchedOn,
  [TYPES.MEETING_PRIVATE_MEMBERSHIP_CHANGE]: switchedOn,
  [TYPES.MEETING_PUBLIC_REMINDER]: switchedOn,
  [TYPES.MEETING_REMINDER_TIME]: reminderTime,
  [TYPES.MEETING_CANCELLED]: switchedOn,
  [TYPES.MEETING_PRIVATE_CANCELED]: {
    type: Boolean,
    optional: true,
    autoValue(write: Write): boolean | undefined {
      const { value } = write.sibling(TYPES.MEETING_CANCELLED);
      if (typeof value === "boolean") return value;
      write.unset();
      return undefined;
    },
  },
  [TYPES.GAMIFICATION_ACHIEVEMENT]: switchedOn,
  [TYPES.LEAD]: switchedOn,
  [TYPES.VIRTUAL_TRADESHOW_REMINDER]: switchedOn,
  [TYPES.VIRTUAL_TRADESHOW_REMINDER_TIME]: reminderTime,
  [TYPES.TALK_NOW_MISSED_CALL]: switchedOn,
});

/** Where the server's key-value store keeps snoozed notifications. */
export const REDIS_KEY = "notifications::snoozed";

/** After so many minutes a snoozed notification shows again. */
export const SNOOZE_MINUTES = 5;

/** The buttons of a notification. */
export const NOTIFICATION_ACTIONS = table({
  SEE_DETAILS: "see-details",
  SNOOZE: "snooze",
  ACCEPT: "accept",
  DECLINE: "decline",
  CUSTOM: "custom",
  REPLY: "reply",
  ORGANIZATION_PAGE: "organization-page",
  CHECK_MY_AGENDA: "check-my-agenda",
  CHECK_LEADERBOARD: "check-leaderboard",
});

export type NotificationAction = ValueOf<typeof NOTIFICATION_ACTIONS>;

/** The analytics events of these buttons, by action, and of what else people do with notifications. */
export const NOTIFICATION_ANALYTICS_ACTIONS = table({
  [NOTIFICATION_ACTIONS.SEE_DETAILS]: "notification_action_see_details",
  [NOTIFICATION_ACTIONS.SNOOZE]: "notification_action_snooze",
  [NOTIFICATION_ACTIONS.ACCEPT]: "notification_action_accept",
  [NOTIFICATION_ACTIONS.DECLINE]: "notification_action_decline",
  [NOTIFICATION_ACTIONS.CUSTOM]: "notification_action_custom",
  [NOTIFICATION_ACTIONS.REPLY]: "notification_action_reply",
  [NOTIFICATION_ACTIONS.ORGANIZATION_PAGE]: "notification_action_organization_page",
  [NOTIFICATION_ACTIONS.CHECK_MY_AGENDA]: "notification_action_check_my_agenda",
  [NOTIFICATION_ACTIONS.CHECK_LEADERBOARD]: "notification_action_check_leaderboard",
  DISMISS_ONE: "notification_action_dismiss_one",
  DISMISS_ALL: "notification_action_dismiss_all",
  BODY_CLICK: "notification_action_body_click",
  PREFERENCES_CHANGED: "notification_action_preference_changed",
  OPEN_NOTIFICATION_CENTER: "notification_action_open_notification_center",
  READ: "notification_action_read",
});

export type RemindedMeeting = Readonly<{
  isPrivate?: boolean;
  isTradeShow?: boolean;
  isChildTradeShow?: boolean;
}>;

/** The type of a meeting's reminder. A private meeting of a trade show is reminded of as the trade show. */
export function getNotificationTypeByMeeting({
  isPrivate,
  isTradeShow,
  isChildTradeShow,
}: RemindedMeeting): NotificationType {
  if (isTradeShow || isChildTradeShow) return TYPES.VIRTUAL_TRADESHOW_REMINDER;
  return isPrivate ? TYPES.MEETING_PRIVATE_REMINDER : TYPES.MEETING_PUBLIC_REMINDER;
}

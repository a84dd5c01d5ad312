/*
 * Builds the cards for meetings, the trade show, the game and news. The type is looked up for a
 * header, an icon and a spare title, then the stored text is joined with what is known of the
 * meeting. The buttons are chosen apart from that: an open invitation gets its answers, some types
 * get one fixed page, and the others get their details and perhaps a further reminder. Answering
 * and snoozing need a dispatch, and whether they are offered is settled from the collections and
 * the clock at the moment the card is built.
 */
import snooze from "korvessa-api/api/notifications/methods/snooze";
import { getCollection } from "korvessa-platform/collection/registry";
import { currentTime } from "korvessa-platform/reactivity/now";
import appActions from "korvessa-ui/actions/app-actions";
import { show } from "korvessa-ui/actions/flashes";
import type {
  CardAction,
  CardModel,
  FormatMessage,
  NotificationDocument,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { openAction, seeDetailsAction } from "korvessa-ui/components/widgets/notifications/builders/texts";
import type { AppDispatch } from "korvessa-ui/store-state";
import { createDateTimeFormatter, withForeignZone } from "korvessa-ui/i18n/date-formatter";
import { SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import { stripMjml } from "korvessa-utilities/common/strip-mjml";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { sliceCampaignContent } from "korvessa-utilities/constants/communication/modality";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { NOTIFICATION_ACTIONS, SNOOZE_MINUTES, TYPES } from "korvessa-utilities/constants/notifications";
import type { NotificationType } from "korvessa-utilities/constants/notifications";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import type { RoleKey } from "korvessa-utilities/constants/roles";
import { getUrl, TYPES as PAGES } from "korvessa-utilities/constants/system-pages";
import { call } from "korvessa-utilities/lib/ddp/call";

/**
 * What a card falls back on for its type. The header goes through `formatMessage`, whereas the
 * title is used as it stands.
 */
type Kind = Readonly<{
  header: Readonly<{ id: string; defaultMessage: string }>;
  icon: string;
  /** Stands where nothing was stored to be read. */
  title: string;
}>;

const AGENDA = { id: "my.agenda", defaultMessage: "My agenda" } as const;
const PRIVATE = { id: "private.meetings", defaultMessage: "Private meetings" } as const;
const TRADE_SHOW = { id: "trade.show", defaultMessage: "Trade show" } as const;
const GAME = { id: "game", defaultMessage: "Game" } as const;
const DISCUSSIONS = { id: "discussions", defaultMessage: "Discussions" } as const;
const NEWS = { id: "news", defaultMessage: "News" } as const;

/** What is told with a text of its own, as it was written when it happened. */
const KINDS: Readonly<Partial<Record<NotificationType, Kind>>> = {
  [TYPES.MEETING_PRIVATE]: { header: PRIVATE, icon: "far fa-calendar-plus", title: "Request for a meeting" },
  [TYPES.MEETING_PRIVATE_CHANGED]: {
    header: PRIVATE,
    icon: "far fa-calendar-alt",
    title: "Meeting changed",
  },
  [TYPES.MEETING_PRIVATE_CANCELED]: {
    header: PRIVATE,
    icon: "far fa-calendar-times",
    title: "Meeting canceled",
  },
  [TYPES.MEETING_PRIVATE_MEMBERSHIP_CHANGE]: {
    header: PRIVATE,
    icon: "far fa-calendar-check",
    title: "Answer to your request",
  },
  [TYPES.MEETING_PRIVATE_REMINDER]: {
    header: PRIVATE,
    icon: "far fa-clock",
    title: "Your meeting begins soon",
  },
  [TYPES.MEETING_PUBLIC_REMINDER]: {
    header: AGENDA,
    icon: "far fa-clock",
    title: "Your session begins soon",
  },
  [TYPES.MEETING_REMINDER_TIME]: { header: AGENDA, icon: "far fa-clock", title: "Your session begins soon" },
  [TYPES.MEETING_CANCELLED]: { header: AGENDA, icon: "far fa-calendar-times", title: "Session canceled" },
  [TYPES.VIRTUAL_TRADESHOW_REMINDER]: {
    header: TRADE_SHOW,
    icon: "far fa-store",
    title: "The trade show opens soon",
  },
  [TYPES.VIRTUAL_TRADESHOW_REMINDER_TIME]: {
    header: TRADE_SHOW,
    icon: "far fa-store",
    title: "The trade show opens soon",
  },
  [TYPES.MESSAGE_MEETING]: { header: DISCUSSIONS, icon: "far fa-comments", title: "New message" },
  [TYPES.GAMIFICATION_ACHIEVEMENT]: { header: GAME, icon: "far fa-trophy", title: "You have won points" },
  [TYPES.ENCODED_ROUTE]: { header: NEWS, icon: "far fa-bell", title: "News" },
  [TYPES.USER_DEFINED_ROUTE]: { header: NEWS, icon: "far fa-bell", title: "News" },
};

/** Their texts may name people alone: whoever meets the same person twice could not tell which meeting is meant. */
export const OF_PRIVATE_MEETINGS: readonly string[] = [
  TYPES.MEETING_PRIVATE,
  TYPES.MEETING_PRIVATE_CHANGED,
  TYPES.MEETING_PRIVATE_MEMBERSHIP_CHANGE,
];

/**
 * Used twice: such a card tells the start stored with the notification, and its button opens the
 * agenda instead of the meeting.
 */
const isCanceled = (type: NotificationType): boolean =>
  type === TYPES.MEETING_CANCELLED || type === TYPES.MEETING_PRIVATE_CANCELED;

/** What the meeting is about, and when. */
function describeMeeting({ meetingId, communityId }: NotificationDocument): string {
  // Both records are looked up on the client and either may be missing, so each later read of them
  // has to allow for undefined.
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const start = meeting?.startsAtInTimeZone;
  const timeFormat = community?.timeFormat ?? TimeFormat.AMPM;
  // The start takes part in choosing the time format, so the formatter is made anew for each
  // meeting; without a start the community's format is used unchanged.
  const format = createDateTimeFormatter({
    isUSDateFormat: community?.isUSDateFormat,
    defaultTimeFormat: start ? withForeignZone(timeFormat, start) : timeFormat,
    defaultDateFormat: SHORT_WEEKDAY,
  });
  // Missing parts are dropped before joining, so a meeting "Demo" without a start gives "Demo"
  // with no comma after it, and no meeting at all gives an empty string.
  return [meeting?.name, start && format(start, { showDate: true, showTime: true })]
    .filter(Boolean)
    .join(", ");
}

/** The answers that an invitation still waits for; none once it was answered, here or elsewhere, or called off. */
function answers(
  { meetingId, recipientPersonId: personId }: NotificationDocument,
  formatMessage: FormatMessage,
  dispatch: AppDispatch | undefined,
): readonly CardAction[] {
  const membership = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne({ meetingId, personId });
  // A membership that can't be found counts like one already answered: no buttons. The dispatch is
  // needed because both answers are sent through it.
  if (!meetingId || !dispatch || !membership?.includesUnrespondedRole()) return [];
  // The server sends no canceled meeting; one that is open may be there still.
  const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId);
  if (!meeting || meeting.canceledAt) return [];
  // Both buttons differ only in type, text and the role they ask for. The membership found above
  // is kept for the click and isn't looked up again.
  const answer = (type: string, text: string, roleKey: RoleKey): CardAction => ({
    type,
    text,
    onClick: () => {
      const chosen = { meetingId, membershipId: membership._id, roleKey };
      // The action has said what went wrong.
      dispatch(appActions.getAction("memberships", "updateRole")(chosen)).catch(() => undefined);
    },
  });
  const { ACCEPT, DECLINE } = NOTIFICATION_ACTIONS;
  return [
    answer(ACCEPT, formatMessage({ id: "actions.accept", defaultMessage: "Accept" }), ROLES_KEYS.ATTENDEE),
    answer(DECLINE, formatMessage({ id: "actions.decline", defaultMessage: "Decline" }), ROLES_KEYS.DECLINED),
  ];
}

/**
 * Only these types can be snoozed; the two trade show and session types that end in `_TIME` get no
 * such button.
 */
const REMINDERS: readonly string[] = [
  TYPES.MEETING_PUBLIC_REMINDER,
  TYPES.MEETING_PRIVATE_REMINDER,
  TYPES.VIRTUAL_TRADESHOW_REMINDER,
];

/** Has the reader reminded once more, as long as that comes before the meeting. */
function snoozeAction(
  { _id, type, reminderData }: NotificationDocument,
  formatMessage: FormatMessage,
  dispatch: AppDispatch | undefined,
): readonly CardAction[] {
  // Compares milliseconds, and equality counts as too late: if the snooze were 5 minutes, at 10:00
  // a meeting at 10:05 would be refused and one at 10:06 allowed. A missing start becomes 0, which
  // lies in the past, so no button is offered. It is a function because the clock is read again
  // after a failed call.
  const beginsBefore = (): boolean =>
    Number(reminderData?.startsAt ?? 0) <= currentTime() + SNOOZE_MINUTES * 60_000;
  if (!dispatch || !REMINDERS.includes(type) || beginsBefore()) return [];
  // Worked out when the refusal arrives, since the start may have come too near between the
  // building of the card and the click.
  const refusal = (): string =>
    beginsBefore() ? "It begins before you could be reminded again." : "You can't be reminded again.";
  return [
    {
      type: NOTIFICATION_ACTIONS.SNOOZE,
      text: formatMessage({ id: "actions.snooze", defaultMessage: "Remind me again" }),
      onClick: () =>
        call(snooze, { _id }, (error, isSnoozed) => {
          // Only an error or a plain `false` is told as a refusal; a call that returns nothing
          // counts as a success.
          if (error || isSnoozed === false) dispatch(show(refusal(), FLASH_WARNING));
          else dispatch(show(`You will be reminded again in ${SNOOZE_MINUTES} minutes.`));
        }),
    },
  ];
}

/** What can be done about it. */
function actionsFor(
  notification: NotificationDocument,
  redirectTo: string | undefined,
  formatMessage: FormatMessage,
  dispatch: AppDispatch | undefined,
): readonly CardAction[] {
  const { type } = notification;
  const { CHECK_LEADERBOARD, CHECK_MY_AGENDA, REPLY } = NOTIFICATION_ACTIONS;
  // Gives a list with a single button. The text's id is made from the action with each hyphen
  // turned into a dot, so an action "a-b" would look for "actions.a.b"; a renamed action needs its
  // text renamed too.
  const open = (
    action: typeof REPLY | typeof CHECK_MY_AGENDA | typeof CHECK_LEADERBOARD,
    text: string,
    url: string,
  ) => [
    openAction(
      action,
      formatMessage({ id: `actions.${action.replaceAll("-", ".")}`, defaultMessage: text }),
      url,
    ),
  ];
  // An invitation with nothing left to answer falls through to the details button at the end.
  if (type === TYPES.MEETING_PRIVATE) {
    const awaited = answers(notification, formatMessage, dispatch);
    if (awaited.length > 0) return awaited;
  }
  // The button opens the game's page even where the card itself follows a `navigationUrl` of its
  // own.
  if (type === TYPES.GAMIFICATION_ACHIEVEMENT)
    return open(CHECK_LEADERBOARD, "Leaderboard", getUrl(PAGES.GAMIFICATION));
  if (isCanceled(type)) return open(CHECK_MY_AGENDA, "My agenda", getUrl(PAGES.MY_AGENDA));
  // A reply needs a page to go to. Without one the code goes on to the end, where the details
  // button is left out as well.
  if (type === TYPES.MESSAGE_MEETING && redirectTo) return open(REPLY, "Reply", redirectTo);
  // Either list may be empty, so a card can have both buttons, one or none; details come first.
  return [
    ...seeDetailsAction(redirectTo, formatMessage),
    ...snoozeAction(notification, formatMessage, dispatch),
  ];
}

/** Whatever has no builder of its own: meetings, the game, and what leads to a page. */
export function meetingsBuilder(
  notification: NotificationDocument,
  formatMessage: FormatMessage,
  dispatch?: AppDispatch,
): CardModel | null {
  const { _id, type, read, createdAt, navigationUrl, campaignData, meetingData, messageData } = notification;
  // The table is partial. A type that isn't in it ends here, and `buildNotification` makes an
  // empty card of the null.
  const kind = KINDS[type];
  if (!kind) return null;
  // The markup is taken off before the content is sliced. `||` lets an empty result give way to
  // the meeting's name.
  const told = sliceCampaignContent(stripMjml(campaignData?.content)) || meetingData?.name;
  // A canceled one may be gone.
  const about = OF_PRIVATE_MEETINGS.includes(type)
    ? describeMeeting(notification)
    : isCanceled(type) && meetingData?.start;
  // "Ann wants to meet" and "Demo" become "Ann wants to meet: Demo"; where one is missing the
  // other stands without a colon. When the result equals the title, the description is left out so
  // that the card doesn't say the same thing twice.
  const text = [told, about].filter(Boolean).join(": ");
  const title = campaignData?.title || kind.title;
  // Only the game has a page to fall back on; other types without an address give a card that
  // leads nowhere.
  const redirectTo =
    type === TYPES.GAMIFICATION_ACHIEVEMENT ? (navigationUrl ?? getUrl(PAGES.GAMIFICATION)) : navigationUrl;
  return {
    _id,
    type,
    createdAt,
    headerText: formatMessage(kind.header),
    title,
    description: text === title ? undefined : text,
    icon: campaignData?.icon || kind.icon,
    avatarName: messageData?.sendingPersonName,
    avatarUrl: messageData?.sendingPersonPhotoUrl,
    redirectTo,
    isUnread: !read,
    actions: actionsFor(notification, redirectTo, formatMessage, dispatch),
  };
}

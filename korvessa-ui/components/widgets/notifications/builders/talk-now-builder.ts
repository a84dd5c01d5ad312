/*
 * Makes the card for a missed call out of the caller's name and photo. Its time is that of the
 * call, not the notification's own `createdAt`.
 */
import type {
  CardModel,
  FormatMessage,
  NotificationDocument,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { seeDetailsAction } from "korvessa-ui/components/widgets/notifications/builders/texts";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

/**
 * The card and its button both lead here whatever address the notification holds, so the button is
 * there on each of these cards.
 */
const LEADS = `/${APP_PATHS.LEADS}`;

/** Nobody at the booth has taken a call. */
export function talkNowBuilder(
  { _id, type, read, talkNowData }: NotificationDocument,
  formatMessage: FormatMessage,
): CardModel | null {
  // Caller and time are read from this data alone; without it there is no card.
  if (!talkNowData) return null;
  const { callerName, callerPhotoUrl, calledAt } = talkNowData;
  return {
    _id,
    type,
    createdAt: calledAt,
    headerText: formatMessage({ id: "talk.now", defaultMessage: "Talk Now" }),
    title: formatMessage({ id: "missed.talk.now.call", defaultMessage: "Missed talk-now call" }),
    description: formatMessage(
      { id: "missed.direct.call.from.caller", defaultMessage: "Missed direct call from {callerName}" },
      { callerName },
    ),
    avatarName: callerName,
    avatarUrl: callerPhotoUrl || DEFAULT_PROFILE_IMAGE_URL,
    redirectTo: LEADS,
    isUnread: !read,
    actions: seeDetailsAction(LEADS, formatMessage),
  };
}

/*
 * Makes the card for a new lead out of the lead's name and photo. The card and its one button lead
 * to the same address; without an address the list of buttons is empty.
 */
import type {
  CardModel,
  FormatMessage,
  NotificationDocument,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { seeDetailsAction } from "korvessa-ui/components/widgets/notifications/builders/texts";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

/** Somebody has left their card at the booth. */
export function leadBuilder(
  { _id, type, read, createdAt, navigationUrl, leadData }: NotificationDocument,
  formatMessage: FormatMessage,
): CardModel | null {
  // Name and photo come from here alone, so without lead data there is no card, and
  // `buildNotification` turns the null into an empty one.
  if (!leadData) return null;
  const { fullName, photoUrl } = leadData;
  return {
    _id,
    type,
    createdAt,
    headerText: formatMessage({ id: "leads", defaultMessage: "Leads" }),
    title: formatMessage({ id: "new.lead", defaultMessage: "New lead" }),
    description: formatMessage(
      { id: "lead.just.left.their.card", defaultMessage: "{fullName} just left their card." },
      { fullName },
    ),
    avatarName: fullName,
    avatarUrl: photoUrl || DEFAULT_PROFILE_IMAGE_URL,
    redirectTo: navigationUrl,
    isUnread: !read,
    actions: seeDetailsAction(navigationUrl, formatMessage),
  };
}

/*
 * Offers a person's notifications as a search and as a channel of those that sleep. The viewer's
 * id is spread last, so a recipient named in the client's terms is overwritten.
 */
import { publication } from "korvessa-api/publications/publication";
import { SnoozedNotifications } from "korvessa-api/publications/notifications/snoozed";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The reader's own notifications, whoever is asked for. */
publication(
  "notifications/notifications#bySearch",
  ({ viewer: { personId: recipientPersonId }, terms, find }) =>
    recipientPersonId && find(COLLECTIONS_NAMES.NOTIFICATIONS, "search", { ...terms, recipientPersonId }),
);

publication("notifications/notifications#snoozed", ({ viewer }) => new SnoozedNotifications(viewer));

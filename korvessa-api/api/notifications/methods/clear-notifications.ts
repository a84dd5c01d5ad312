/*
 * Removes notifications for the logged-in member and takes the unread ones among them off the
 * stored count. One selector serves both the counting and the removal, so the two cannot disagree
 * about which notifications are meant. Both happen in one atomic block, after the action was
 * tracked.
 */
import { track } from "korvessa-api/api/notifications/methods/track";
import { lowerUnreadCount } from "korvessa-api/api/notifications/methods/unread";
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { atomic } from "korvessa-platform/collection/tables";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOTIFICATION_ANALYTICS_ACTIONS, TYPES } from "korvessa-utilities/constants/notifications";

const argumentSchema = identifiable("_id", { optional: true }).extend(scopedSchema);

/** Dismisses one of the caller's notifications, or all of them in the community. What campaigns have sent stays. */
const clear = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "notifications/notifications#clear",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  mixins: [scoped],
  run({ _id }) {
    const { DISMISS_ONE, DISMISS_ALL } = NOTIFICATION_ANALYTICS_ACTIONS;
    track(this, _id ? DISMISS_ONE : DISMISS_ALL);
    const member = participant(this);
    const { communityId, personId: recipientPersonId } = member;
    const notifications = collectionHere(COLLECTIONS_NAMES.NOTIFICATIONS);
    // With an id this names one notification, without it all that the member has in this
    // community. The other conditions hold in both cases, so the id of a campaign's or of somebody
    // else's notification matches nothing and the call changes nothing.
    const dismissed = {
      ...(_id && { _id }),
      communityId,
      recipientPersonId,
      type: { $ne: TYPES.CAMPAIGN },
    };
    atomic(() => {
      // Counted before the removal, as afterwards there would be nothing left to count.
      // Notifications without a read field are unread, too, which is why this asks for "not true"
      // instead of false.
      lowerUnreadCount(member, notifications.find({ ...dismissed, read: { $ne: true } }).count());
      notifications.remove(dismissed, { multi: true });
    });
  },
});

export default clear;

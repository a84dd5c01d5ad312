/*
 * Sets the read flag on the notifications whose ids are given and lowers the member's stored
 * unread count by the number of ids. Whose notifications they are is the concern of
 * forDocumentOwner, as the update itself selects by id and community. Tracking comes first, then
 * both writes in one atomic block.
 */
import { track } from "korvessa-api/api/notifications/methods/track";
import { lowerUnreadCount } from "korvessa-api/api/notifications/methods/unread";
import { scoped } from "korvessa-api/utils/methods";
import { forDocumentOwner } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { atomic } from "korvessa-platform/collection/tables";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOTIFICATION_ANALYTICS_ACTIONS } from "korvessa-utilities/constants/notifications";

const { NOTIFICATIONS } = COLLECTIONS_NAMES;

const argumentSchema = schema({ ids: { type: Array, optional: true }, "ids.$": Id }).extend(scopedSchema);

/** Marks notifications of the caller as read, and counts those that are left. */
const setAsRead = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "notifications/notifications#setAsRead",
  schema: argumentSchema,
  authorizable: forDocumentOwner(NOTIFICATIONS),
  mixins: [scoped],
  run({ ids = [] }) {
    // A missing list becomes an empty one through the default above, and both end here, before
    // anything is tracked or written.
    if (ids.length === 0) return;
    track(this, NOTIFICATION_ANALYTICS_ACTIONS.READ);
    const member = participant(this);
    const { communityId } = member;
    // The count is a field of its own on the profile and does not follow from the flags, so
    // whoever changes one of them here has to keep the other in step.
    atomic(() => {
      lowerUnreadCount(member, ids.length);
      collectionHere(NOTIFICATIONS).update(
        { _id: { $in: ids }, communityId },
        { $set: { read: true } },
        { multi: true, pushToRedis: true },
      );
    });
  },
});

export default setAsRead;

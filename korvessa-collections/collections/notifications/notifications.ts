/*
 * Defines the collection of in-app notifications and keeps a running count of unread ones on the
 * recipient's profile. The count is raised by one through a direct update of the profile when a
 * notification is inserted on the server, in place of counting the notifications again. Nothing in
 * this class lowers it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type AfterInsert } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import Notification from "korvessa-collections/models/notifications/notification";
import { queryBuilders } from "korvessa-collections/query-builders/notifications/query-builders";
import notificationSchema from "korvessa-schema/models/notifications/notification";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What members are told inside the app. */
class Notifications extends mix(
  stored({
    name: COLLECTIONS_NAMES.NOTIFICATIONS,
    schema: notificationSchema,
    record: Notification,
    associations: {
      person: COLLECTIONS_NAMES.PEOPLE,
      message: COLLECTIONS_NAMES.MESSAGES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(queryBuilders),
  persistable,
) {
  /** The recipient sees at once that there is something new for them in this community. */
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    // In a browser the insert leaves the count alone; raising it there as well would count one
    // notification twice where both sides run the hook.
    if (isServer) {
      const { recipientPersonId: personId, communityId } = document;
      // Both ids are in the selector so that the count rises on the profile of this community.
      // With $inc a count of 4 becomes 5 and a missing one starts at 1, and two inserts at the
      // same time both count, which reading and writing back would not ensure.
      getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
        { personId, communityId },
        { $inc: { unreadNotificationsCount: 1 } },
        {
          // The channel carries the person's id and no community: for person p1 it is
          // notifications::p1::unread, the same in whichever community the notification was made.
          shouldSynchronize: () => false,
          pushToRedis: true,
          channel: `notifications::${String(personId)}::unread`,
        },
        buildNoopThrow(),
      );
    }
    super.afterInsert(id, document, options, context);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    notifications: Notifications;
  }
}

export const NotificationsCollection = builder(Notifications, COLLECTIONS_NAMES.NOTIFICATIONS);

export default NotificationsCollection;

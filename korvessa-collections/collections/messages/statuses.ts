import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import MessageStatus from "korvessa-collections/models/messages/status";
import statusSchema from "korvessa-schema/models/messages/status";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who has read and liked which message. */
class MessagesStatusesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MESSAGES_STATUSES,
    schema: statusSchema,
    record: MessageStatus,
    associations: {
      message: COLLECTIONS_NAMES.MESSAGES,
      person: COLLECTIONS_NAMES.PEOPLE,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(),
  persistable,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "messages-statuses": MessagesStatusesCollection;
  }
}

export const MessagesStatuses = builder(MessagesStatusesCollection, COLLECTIONS_NAMES.MESSAGES_STATUSES);

export default MessagesStatuses;

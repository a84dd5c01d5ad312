/*
 * Defines the messages collection and ties the steps around storing and removing a message to its
 * hooks. A member's message passes the access check, is given its place before the insert, and is
 * then followed up and told to its readers. A removal clears up after the removed documents and
 * withdraws their notifications. Telling and withdrawing happen on the server alone. The same
 * class is built twice, once for the messages and once for search results.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import { assertCanWrite, securelyRemoveBy } from "korvessa-collections/collections/messages/messages/access";
import {
  notifyReaders,
  withdrawNotifications,
} from "korvessa-collections/collections/messages/messages/notify";
import { withPlace } from "korvessa-collections/collections/messages/messages/place";
import { clearUpAfter, followMessage } from "korvessa-collections/collections/messages/messages/threads";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type BeforeInsert,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Message from "korvessa-collections/models/messages/message";
import * as messagesQueries from "korvessa-collections/query-builders/messages";
import messageSchema from "korvessa-schema/models/messages/message";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Everything that members write: posts, replies, chats, direct messages. Who reads what is private says
 * `query-builders/messages/readable-by`.
 */
class Messages extends mix(
  stored({
    name: COLLECTIONS_NAMES.MESSAGES,
    schema: messageSchema,
    record: Message,
    associations: {
      parent: COLLECTIONS_NAMES.MESSAGES,
      post: COLLECTIONS_NAMES.MESSAGES,
      campaign: COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS,
      forum: COLLECTIONS_NAMES.MESSAGES_FORUMS,
      author: COLLECTIONS_NAMES.PEOPLE,
      recipients: COLLECTIONS_NAMES.PEOPLE,
      _participants: COLLECTIONS_NAMES.PEOPLE,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(messagesQueries),
  persistable,
  removable,
  searchable(),
) {
  readonly securelyRemoveBy = securelyRemoveBy;

  /** Stores what a member writes: in a forum, or below what they answer. Answers the message's id. */
  appendOrInsert(message: NewDocument & Readonly<{ communityId: string }>): string {
    // The check and the insert run in one atomic block. When the check throws, the insert is not
    // reached. The hooks below do not check rights, so code that calls insert directly has to
    // settle them itself.
    return atomic(() => {
      assertCanWrite(message);
      return this.insert(message);
    });
  }

  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    // withPlace works on what the inherited hooks return, so it sees their changes and has the
    // last word on the document.
    return withPlace(super.beforeInsert(given, options, context));
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    // Read back by id because the steps below need a Message with its methods, such as forum(),
    // which notifyReaders calls. If it is no longer found, there is nothing to follow or tell.
    const message = this.findOne(id);
    if (!message) return;
    followMessage(message);
    // Of a conversation that is brought along as a whole nobody is told, line by line.
    if (isServer && !options["noNotices"]) notifyReaders(message);
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    // Without tracked items both steps below get an empty list.
    const removed = context.removedItems ?? [];
    clearUpAfter(removed);
    // It has to run after the removal: it looks for the next unread message to tell of, and must
    // not find one that is just going. It gets the documents rather than ids, because it still
    // reads their postId, createdAt and isPrivate.
    if (isServer) withdrawNotifications(removed);
  }
}

/**
 * Types only: it lets getCollection return this class for both names, while the collections
 * themselves are built below.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    messages: Messages;
    "messages-search": Messages;
  }
}

/**
 * Built before the search collection, which takes it as its third argument.
 */
export const MessagesCollection = builder(Messages, COLLECTIONS_NAMES.MESSAGES);

export default MessagesCollection;

/** Takes the results of a search, beside what else the browser has. */
export const MessagesSearch = builder(Messages, COLLECTIONS_NAMES.MESSAGES_SEARCH, MessagesCollection);

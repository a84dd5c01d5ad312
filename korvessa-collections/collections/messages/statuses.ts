/*
 * Stores one person's marks on a message: liked, how often and until when it was read, and when an
 * answer was last being typed. The public methods first look the message up through findMarked,
 * which yields nothing for visitors or for messages the person cannot read, and then do nothing.
 * What passes is written by the private upsert. Likes are also summed up on the message itself, so
 * that the status and the message's likedCount have to change together.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Modifier } from "korvessa-platform/documents/types";
import { findReadable } from "korvessa-collections/collections/messages/messages/access";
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
import type Message from "korvessa-collections/models/messages/message";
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
) {
  /** Likes the message, or no longer. */
  toggleLiked(mark: Mark): void {
    // The old state is read and both writes are made in one atomic step, because the count is
    // moved by a difference and would drift if the status changed in between.
    atomic(() => {
      const message = findMarked(mark);
      if (!message) return;
      // Without a status, or with one that has no liked field, this gives true, so the first call
      // likes the message and adds 1; the second gives false and takes 1 away.
      const liked = !message.statusFor(mark.personId)?.liked;
      this.#mark(mark, { $set: { liked } });
      const { communityId } = mark;
      const $inc = { likedCount: liked ? 1 : -1 };
      const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
      messages.update(message._id, { $inc }, { noHooks: true, communityId });
    });
  }

  /** Notes that the person has read the message, and what was written until then. On another device it may have been more. */
  updateReadCount(mark: Mark, until = new Date()): void {
    const read = (): void => {
      const message = findMarked(mark);
      if (!message) return;
      const before = message.readUntilFor(mark.personId);
      // The later time wins. With 10:30 stored, a call with 10:00 leaves 10:30 in place, though
      // readCount still goes up by one.
      const readUntil = before && before > until ? before : until;
      this.#mark(mark, { $inc: { readCount: 1 }, $set: { readUntil } });
    };
    atomic(read, { mayRepeat: true });
  }

  /** Notes that the person is writing an answer. */
  updateLastTypedAt(mark: Mark): void {
    if (findMarked(mark)) this.#mark(mark, { $set: { lastTypedAt: new Date() } });
  }

  #mark({ messageId, communityId, personId }: Mark, modifier: Modifier): void {
    // The three ids are the selector, so the first mark creates the status and later ones change
    // the same one.
    this.upsert({ messageId, communityId, personId }, modifier, { communityId });
  }
}

/** Whose mark it is. Visitors leave none. */
type Mark = Readonly<{
  /**
   * Null and undefined are allowed here and in personId, so that callers can pass on what they
   * have; findMarked turns both away.
   */
  messageId: string | null | undefined;
  communityId: string;
  personId: string | null | undefined;
}>;

/** The message, when it is there for the person. */
const findMarked = ({ messageId, communityId, personId }: Mark): Message | undefined =>
  messageId && personId ? findReadable(messageId, { communityId, personId }) : undefined;

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "messages-statuses": MessagesStatusesCollection;
  }
}

export const MessagesStatuses = builder(MessagesStatusesCollection, COLLECTIONS_NAMES.MESSAGES_STATUSES);

import type { FindOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { mix } from "korvessa-collections/helpers/mix";
import type Forum from "korvessa-collections/models/messages/forum";
import type MessageStatus from "korvessa-collections/models/messages/status";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import type {
  RawEntry,
  SearchEntry,
} from "korvessa-collections/models/mixins/searchable/creates-search-entries";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import messageSchema from "korvessa-schema/models/messages/message";
import { textOf } from "korvessa-utilities/common/operation";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { type PermissionCondition, TARGET_ROLES, WHEN } from "korvessa-utilities/constants/permissions";

/** What goes to more people than these is looked for by its text. */
const NAMED = 20;

/** Something that a member has written. */
export default class Message extends mix(
  collectedRecordOf(messageSchema.omit("forum")),
  createsSearchEntries(),
  searchable(),
) {
  /** As what permissions see it. */
  _roles(): string[] {
    return [this.isPrivate ? TARGET_ROLES.MESSAGE_PRIVATE : TARGET_ROLES.MESSAGE_PUBLIC];
  }

  /** Everybody owns what they have written. */
  when(source: unknown): PermissionCondition | null {
    const personId = textOf(source, "personId");
    return personId !== undefined && personId === this.authorId ? WHEN.OWNER : null;
  }

  authorProfile(): Profile | undefined {
    const { authorId: personId, communityId } = this;
    if (!personId) return undefined;
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId });
  }

  forum(): Forum | undefined {
    return getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS).findOne(this.forumId);
  }

  getForum(): Forum | undefined {
    return this.forum();
  }

  /** The latest reply of the conversation; without one the message itself, unless only what is new is asked for. */
  mostRecentMessage(onlyNew = false): Message | undefined {
    const { _id: postId, communityId } = this;
    const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
    const latest = messages.findOne({ postId, communityId }, { sort: { createdAt: -1 } });
    return latest ?? (onlyNew ? undefined : this);
  }

  /** How much others have written in the conversation since the person last read in it. Who has left tells no news. */
  unreadCountFor(personId: string | null | undefined): number {
    if (!personId) return 0;
    return this.#unreadAnswersFor(personId).count() + (this.#isUnreadFor(personId) ? 1 : 0);
  }

  /** With what begins that which is new to the person. */
  firstUnreadFor(personId: string): Message | undefined {
    if (this.#isUnreadFor(personId)) return this;
    return this.#unreadAnswersFor(personId, { sort: { createdAt: 1 }, limit: 1 }).fetch()[0];
  }

  /** When that was written which the person has yet to read, as far as it is there. */
  unreadUntilFor(personId: string): Date | undefined {
    const [last] = this.#unreadAnswersFor(personId, { sort: { createdAt: -1 }, limit: 1 }).fetch();
    return (last ?? (this.#isUnreadFor(personId) ? this : undefined))?.createdAt;
  }

  /** Up to when the person has read the conversation. */
  readUntilFor(personId: string | null | undefined): Date | undefined {
    const { readUntil, updatedAt } = this.statusFor(personId) ?? {};
    return readUntil ?? updatedAt;
  }

  #unreadAnswersFor(personId: string, options?: FindOptions) {
    const { _id: postId, communityId } = this;
    const readAt = this.readUntilFor(personId);
    const since = readAt && { createdAt: { $gt: readAt } };
    const unread = { postId, communityId, authorId: { $nin: [personId, null] }, ...since };
    return getCollection(COLLECTIONS_NAMES.MESSAGES).find(unread, options);
  }

  /** A browser may have found the message by a search, which keeps it apart from the others: so it is not looked for. */
  #isUnreadFor(personId: string): boolean {
    const { authorId, createdAt } = this;
    const readAt = this.readUntilFor(personId);
    return Boolean(authorId) && authorId !== personId && (!readAt || (createdAt ?? readAt) > readAt);
  }

  statusFor(personId: string | null | undefined): MessageStatus | undefined {
    const { _id: messageId, communityId } = this;
    if (!personId) return undefined;
    return getCollection(COLLECTIONS_NAMES.MESSAGES_STATUSES).findOne({ messageId, personId, communityId });
  }

  /** A conversation is looked for by the name of whom it was begun with, also before they answer. */
  #recipients(): Profile[] {
    const { recipientsIds, communityId } = this;
    if (!recipientsIds?.length) return [];
    const they = { communityId, personId: { $in: recipientsIds } };
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find(they, { limit: NAMED }).fetch();
  }

  override buildSearchEntryValue(): RawEntry {
    const { subject, body, _author } = this;
    const names = [_author, ...this.#recipients()].flatMap((person) => [person?.firstName, person?.lastName]);
    const texts = [subject, stripHtml(body), ...names];
    return { value: texts.filter(Boolean).join(" ") };
  }

  override buildSearchCache(): SearchEntry[] {
    return this.toSearchCacheEntry();
  }
}

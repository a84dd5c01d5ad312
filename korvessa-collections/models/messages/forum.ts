/*
 * Leads from a forum to its meeting, its organisation and the messages that begin its chats, each
 * looked up by id on every call and not kept on the record. The schema is taken without meeting
 * and organization, which leaves those names to the methods.
 */
import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Message from "korvessa-collections/models/messages/message";
import type Organization from "korvessa-collections/models/organizations/organization";
import { collectedRecordOf } from "korvessa-collections/models/record";
import forumSchema from "korvessa-schema/models/messages/forum";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A place where members write. */
export default class Forum extends collectedRecordOf(forumSchema.omit("meeting", "organization")) {
  getMeeting(options: FindOptions = {}): Meeting | undefined {
    return getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(this.meetingId, options);
  }

  meeting(options?: FindOptions): Meeting | undefined {
    return this.getMeeting(options);
  }

  organization(): Organization | undefined {
    return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).findOne(this.organizationId);
  }

  getChatRootMessageCursor(options?: FindOptions): Cursor<Message> {
    const { _id: forumId, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.MESSAGES).find({ forumId, communityId, parentId: null }, options);
  }

  /** The beginning of a chat, to which all its messages reply. */
  getChatRootMessage(options?: FindOptions): Message | undefined {
    // The limit comes after the spread, so it replaces one that the caller passes, while a sort or
    // a choice of fields goes through. A forum without such a message gives undefined.
    return this.getChatRootMessageCursor({ ...options, limit: 1 }).fetch()[0];
  }

  /** Whether members write to each other here, and not to all. */
  shouldUseInboxMode(): boolean {
    // A meeting outweighs privacy: a private forum with a meetingId gives false, and only a
    // private one without it gives true.
    return Boolean(this.isPrivate) && !this.meetingId;
  }

  /** Whoever is signed in may write. */
  canCreateMessage(person: unknown): boolean {
    return Boolean(person);
  }
}

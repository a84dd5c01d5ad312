/*
 * Answers on the server what a person may read, write and remove among a community's messages.
 * Reading is settled by a query condition, while writing and removing ask the permissions
 * collection and throw when refused. The check before writing uses the reading check for the
 * message being answered, then goes on to the forum, the permission and the meeting's chat.
 * Nothing is stored or changed here except by the removal.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import type { Queryable } from "korvessa-collections/collections/mixins/queryable2";
import type { Source } from "korvessa-collections/collections/permissions/subject";
import Message from "korvessa-collections/models/messages/message";
import { messagesReadableBy } from "korvessa-collections/query-builders/messages/readable-by";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import {
  CRUD,
  GROUPS,
  type PermissionCondition,
  type PermissionGroup,
  TARGET_ROLES,
} from "korvessa-utilities/constants/permissions";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

const { MEETINGS_MEMBERSHIPS, MESSAGES, MESSAGES_FORUMS, PEOPLE_PROFILES, PERMISSIONS } = COLLECTIONS_NAMES;

/** A message as the server lets a person see it. */
export const findReadable = (
  _id: string,
  { communityId, personId }: Readonly<{ communityId: string; personId: string | undefined }>,
): Message | undefined => {
  const messages = getCollection(MESSAGES);
  const message = messages.findOne({ _id, communityId });
  // A browser gets what it holds, without the reading condition. A missing message also ends here,
  // since the next step needs its forumId.
  if (!message || !isServer) return message;
  const readable = messagesReadableBy(personId, { communityId, forumId: message.forumId });
  // What exists but may not be read comes back as undefined, just like what does not exist, so
  // callers cannot tell the two apart.
  return messages.findOne({ $and: [{ _id }, readable] });
};

/**
 * Members write what the community's rules let them. Nobody answers what they cannot read, writes in a private meeting
 * that is not theirs, or in a chat that is closed.
 */
export function assertCanWrite(message: NewDocument & Readonly<{ communityId: string }>): void {
  if (!isServer) return;
  const { communityId } = message;
  const [personId, parentId] = [textOf(message, "authorId"), textOf(message, "parentId")];
  const answered = parentId ? findReadable(parentId, { communityId, personId }) : undefined;
  // Without this stop, an unreadable parent would leave `answered` undefined and the answer would
  // be judged as if it stood alone.
  if (parentId && !answered)
    throw new MethodError(NOT_FOUND_ERROR, "The message that you answer could not be found.");
  // What answers a message stands in its forum, whatever the client says.
  const _id = answered?.forumId ?? textOf(message, "forumId");
  const forum = _id
    ? getCollection(MESSAGES_FORUMS).findOne({ _id, communityId, removedAt: null })
    : undefined;
  const { meetingId } = forum ?? {};
  // A function, so that memberships are queried only for a private forum that belongs to a
  // meeting.
  const isMember = (): boolean =>
    getCollection(MEETINGS_MEMBERSHIPS).findOne({ meetingId, communityId, personId }) !== undefined;
  // With no forum id at all, as in a direct message, this passes. An id whose forum is removed or
  // in another community does not.
  if (_id && (!forum || (meetingId && forum.isPrivate && !isMember())))
    throw new MethodError(NOT_FOUND_ERROR, "This place for messages could not be found.");
  const profile = getCollection(PEOPLE_PROFILES).findOne({ personId, communityId });
  // One private part is enough: a reply without the flag, below a private message, needs the right
  // to MESSAGE_PRIVATE.
  const isPrivate = message["isPrivate"] || answered?.isPrivate || forum?.isPrivate;
  getCollection(PERMISSIONS).canOrThrow({
    communityId,
    source: profile,
    action: CRUD.CREATE,
    target: isPrivate ? TARGET_ROLES.MESSAGE_PRIVATE : TARGET_ROLES.MESSAGE_PUBLIC,
    options: { group: GROUPS.MESSAGES },
  });
  if (forum?.meeting()?.isChatClosedFor({ personId, membership: profile?.membership }))
    throw new MethodError(NOT_ALLOWED_ERROR, "The chat is closed.");
}

/** Removes what a named query finds, when the community's rules let the person remove all of it. */
export function securelyRemoveBy(
  filterType: string,
  communityId: string,
  profile: Source,
  terms: Terms,
  options: Readonly<{ when?: PermissionCondition; group?: PermissionGroup }> = {},
): number {
  const messages: Queryable = getCollection(MESSAGES);
  // communityId comes after the spread, so it overrides one given in the terms.
  const found = messages.findBy(filterType, { ...terms, communityId }).fetch();
  const meant = found.filter((message) => message instanceof Message);
  // This comes before the removal: of five messages with one refused, none is removed.
  getCollection(PERMISSIONS).canEveryOrThrow(
    meant.map((target) => ({ communityId, source: profile, action: CRUD.DESTROY, target, options })),
  );
  const ids = meant.map(({ _id }) => _id);
  return ids.length === 0 ? 0 : getCollection(MESSAGES).remove({ _id: { $in: ids }, communityId });
}

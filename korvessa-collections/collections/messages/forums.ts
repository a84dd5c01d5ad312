import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type AfterRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Forum from "korvessa-collections/models/messages/forum";
import * as forumsQueries from "korvessa-collections/query-builders/messages/forums";
import forumSchema from "korvessa-schema/models/messages/forum";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { CHAT_CONFIG, getChatRootConfig } from "korvessa-utilities/constants/messages";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** More messages than these go a few at a time. */
const MANY = 200;

/** Where members write: to all, to each other, in a meeting, to an organisation. */
class ForumsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MESSAGES_FORUMS,
    schema: forumSchema,
    record: Forum,
    associations: {
      meeting: COLLECTIONS_NAMES.MEETINGS,
      organization: COLLECTIONS_NAMES.ORGANIZATIONS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(forumsQueries),
  persistable,
  removable,
) {
  /**
   * The forum of a meeting or an organisation, also when several ask for a new one at once.
   */
  findOrCreate(
    owner: Readonly<{ communityId: string; meetingId?: string; organizationId?: string }>,
  ): Forum | undefined {
    const meeting = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(owner.meetingId);
    const isChat = meeting?.hasChat() ?? false;
    const { maxLevel } = CHAT_CONFIG;
    return atomic(() => {
      const present = this.findOne({
        ...owner,
        removedAt: null,
        maxLevel: isChat ? maxLevel : { $ne: maxLevel },
      });
      if (present) return present;
      const isPrivate = Boolean(meeting?.isPrivate);
      const forumId = this.insert({ ...owner, isPrivate, ...(isChat && { maxLevel }) });
      if (isChat) beginChat({ forumId, communityId: owner.communityId, isPrivate });
      return this.findOne(forumId);
    });
  }

  /** What was written in a forum goes with it, or soon after it: much at once would hold up everybody else. */
  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    const messages = getCollection(COLLECTIONS_NAMES.MESSAGES);
    for (const { _id: forumId, communityId, isPrivate } of context.removedItems ?? []) {
      // Whoever has not read a private conversation would be told of what is still there, line by line.
      if (isServer && !isPrivate && messages.find({ forumId, communityId }).count() > MANY)
        createJob({ type: JOB_TYPES.MESSAGES_CLEAR_FORUM, params: { forumId, communityId } });
      else messages.remove({ forumId, communityId }, { communityId });
    }
  }
}

/** All messages of a chat reply to one that nobody has written. */
const beginChat = (place: Readonly<{ forumId: string; communityId: string; isPrivate: boolean }>): string =>
  getCollection(COLLECTIONS_NAMES.MESSAGES).insert({ ...getChatRootConfig(), ...place, isRoot: true });

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "messages-forums": ForumsCollection;
  }
}

export const Forums = builder(ForumsCollection, COLLECTIONS_NAMES.MESSAGES_FORUMS);

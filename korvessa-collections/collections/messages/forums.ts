import { atomic } from "korvessa-platform/collection/tables";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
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
  /** The forum of a meeting or an organisation, also when several ask for a new one at once. */
  findOrCreate(
    forum: Readonly<{ communityId: string; meetingId?: string; organizationId?: string }>,
  ): Forum | undefined {
    return atomic(() => this.findOne(forum) ?? this.findOne(this.insert(forum)));
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "messages-forums": ForumsCollection;
  }
}

export const Forums = builder(ForumsCollection, COLLECTIONS_NAMES.MESSAGES_FORUMS);

export default Forums;

import type { Selector } from "korvessa-platform/documents/types";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import MeetingRole from "korvessa-collections/models/meetings/role";
import * as rolesQueries from "korvessa-collections/query-builders/meetings/roles";
import roleSchema from "korvessa-schema/models/meetings/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";

/** As what people take part in meetings. */
class RolesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS_ROLES,
    schema: roleSchema,
    record: MeetingRole,
    associations: {
      label: COLLECTIONS_NAMES.LABELS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(rolesQueries),
  persistable,
  collectionEnhanceable(),
  emitEvent,
) {
  /** The role of whoever takes part without having been given one. */
  findDefaultRolesIds(communityId: string): string[] {
    return this.findRolesIdsByKey([communityId], ROLES_KEYS.ATTENDEE);
  }

  findRolesIdsByNotDeclined(communityId: string): string[] {
    return this.findRolesIdsByKey([communityId], { $ne: ROLES_KEYS.DECLINED });
  }

  findRolesIdsByKey(communitiesIds: readonly string[], key: RoleKey | Selector): string[] {
    const selector = { communityId: { $in: communitiesIds }, key };
    return this.find(selector, { fields: { _id: 1 } }).map(({ _id }) => _id);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-roles": RolesCollection;
  }
}

export const Roles = builder(RolesCollection, COLLECTIONS_NAMES.MEETINGS_ROLES);

export default Roles;

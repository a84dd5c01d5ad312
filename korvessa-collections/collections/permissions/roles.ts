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
import PermissionRole from "korvessa-collections/models/permissions/role";
import roleSchema from "korvessa-schema/models/permissions/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The names by which permissions speak of people and things. */
class PermissionsRoles extends mix(
  stored({
    name: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
    schema: roleSchema,
    record: PermissionRole,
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
  queryable2(),
  persistable,
  collectionEnhanceable(),
  emitEvent,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "permissions-roles": PermissionsRoles;
  }
}

export const RolesCollection = builder(PermissionsRoles, COLLECTIONS_NAMES.PERMISSIONS_ROLES);

export default RolesCollection;

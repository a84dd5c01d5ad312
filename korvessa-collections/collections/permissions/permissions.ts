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
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Permission from "korvessa-collections/models/permissions/permission";
import * as permissionsQueries from "korvessa-collections/query-builders/permissions";
import permissionSchema from "korvessa-schema/models/permissions/permission";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Who may do what with what, community by community. */
class PermissionsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PERMISSIONS,
    schema: permissionSchema,
    record: Permission,
    associations: {
      source: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      target: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      on: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(permissionsQueries),
  persistable,
  removable,
  collectionEnhanceable(),
  emitEvent,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    permissions: PermissionsCollection;
  }
}

export const Permissions = builder(PermissionsCollection, COLLECTIONS_NAMES.PERMISSIONS);

export default Permissions;
